// What many files of the battle include.
#include "Classes/Battle/kernel/Battle.h"
