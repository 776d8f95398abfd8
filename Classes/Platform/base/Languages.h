// The numbers of languages. assets/font/lang.xml lists those that the edition has.
#pragma once

#include "Classes/Platform/base/Globals.h"

namespace Language {
enum : uint8_t {
    NoneYet = 0,
    Chinese = 1,  // traditional
    English = 2,
    French = 3,
    German = 4,
    Russian = 5,
    Japanese = 6,
    SimplifiedChinese = 7,
    Spanish = 8,
    Thai = 9,
    Korean = 10,
    Indonesian = 11,
    Turkish = 12,
    Italian = 13,
    Portuguese = 14,
    Arabic = 15,
    Vietnamese = 16,
    Persian = 17,
};
}

// Stores for simplified Chinese have a login, notices and updates of their own.
inline bool isSimplifiedChinese() { return g_Lang == Language::SimplifiedChinese; }
