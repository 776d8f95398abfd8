// Choices and facts of the whole process that every room may read.
#pragma once

#include <cstdint>
#include <string>

extern uint8_t g_Lang;          // language number of the language list; 0 until one is chosen
extern bool g_bAmazonLanguage;  // this store's edition takes the device's language
extern uint32_t g_GameID;       // product id at the maker's services
extern bool g_bLowConfig;       // a weak device: no sound effects, lighter presentation
extern bool g_bDoCheckNotify;   // asks the next tick to look for notices and guides, after a window closed
extern std::string g_strDeviceSysVersion;
extern std::string g_strDeviceInfo;  // the device's model
extern int g_nDeviceKernelVersion;

// How the current language is drawn. The language list sets them, labels read them.
struct Fonts {
    std::string folder;     // bitmap fonts of the language, ends in "/"
    std::string root;       // tried after it
    int8_t adjustment = 0;  // added to the font sizes of layouts, in design points
    bool onlyTTF = false;   // draw every label with the outline font
};
extern Fonts g_Fonts;

// The language that is read from right to left.
bool IsArial();

// Editions that are compiled in and switched off.
constexpr bool IsVelmoraVersion() { return false; }
constexpr bool IsVekIOSVersion() { return false; }
