return 'hero'
