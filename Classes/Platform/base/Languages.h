// Numbers of the language list for which the code does something of its own. Which of them an edition speaks
// stands in assets/font/lang.xml.
#pragma once

#include "Classes/Platform/base/Globals.h"

namespace Language {
enum : uint8_t {
    NoneYet = 0,
    Chinese = 1,
    English = 2,
    French = 3,
    German = 4,
    Russian = 5,
    Japanese = 6,
    SimplifiedChinese = 7,
    Spanish = 8,
    Thai = 9,
    Korean = 10,
    Turkish = 12,
    Italian = 13,
    Portuguese = 14,
    Arabic = 15,
    Indonesian = 17,
};
}

// Its stores sign their players in, send them notices and bring updates themselves.
inline bool isSimplifiedChinese() { return g_Lang == Language::SimplifiedChinese; }
