// The only source of the target `pch`, whose precompiled header other targets use, too.
