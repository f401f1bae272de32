// Holds the precompiled header that all other targets share.
