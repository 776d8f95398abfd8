// Choices and facts of the whole process that every room may read.
#pragma once

#include <cstdint>
#include <string>

extern uint8_t g_Lang;               // language number of the language list; 0 until one is chosen
extern bool g_bAmazonLanguage;       // this store's edition takes the device's language
extern uint32_t g_GameID;            // product id at the maker's services
extern int32_t g_nResVersion;        // of the resources that the server offers; 0: none
extern bool g_bLowConfig;            // a weak device: no sound effects, lighter presentation
extern bool g_RemoveUnusedTextures;  // gives pictures back when a scene goes
extern bool g_bDoCheckNotify;  // asks the next tick to look for notices and guides, after a window closed
extern bool g_bKeepQuiet;      // nobody comes by himself: somebody tries the game out
extern bool g_bMonsterAtk;     // the Grumbles come up to the town: the defensive battle is open,
extern std::string g_strMonsterTime;  // or what to tell those who come too early
extern std::string g_strDeviceSysVersion;
extern std::string g_strDeviceInfo;  // the device's model
extern int g_nDeviceKernelVersion;

// How the current language is drawn. The language list sets them, labels read them.
extern int8_t g_FontFixed;           // added to the font sizes of layouts, in design points
extern bool g_IsFontTTF;             // draw every label with the outline font
extern std::string g_strFontFolder;  // bitmap fonts of the language, ends in "/"
extern std::string g_strFontRoot;    // tried after it

// The language that is read from right to left.
bool IsArial();
// Between the groups of long numbers: "10 000", or "10,000" in Chinese and Arabic.
char thousandsSign();

// Editions that are compiled in and switched off.
constexpr bool IsVelmoraVersion() { return false; }
constexpr bool IsVekIOSVersion() { return false; }
