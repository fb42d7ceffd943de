export type QualityLevel = 'laag' | 'middel' | 'hoog' | 'ultra';
