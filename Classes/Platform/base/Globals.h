// Settings and facts that every module may read.
#pragma once

#include <cstdint>
#include <string>

extern uint8_t g_Lang;                // language number of the language list; 0 until one is chosen
extern bool g_bAmazonLanguage;        // whether the edition's store wants the device's language
extern uint32_t g_GameID;             // product id at the publisher's services
extern int32_t g_nResVersion;         // version of the resources that the server offers; 0: none
extern bool g_bLowConfig;             // no sound effects, lighter presentation
extern bool g_RemoveUnusedTextures;   // frees unused textures when a scene is left
extern bool g_bDoCheckNotify;         // asks the stage to look for notices and guides
extern bool g_bKeepQuiet;             // no guide or notice opens by itself
extern bool g_bMonsterAtk;            // whether the defensive battle against the Grumbles is open
extern std::string g_strMonsterTime;  // the message that is shown if it isn't open
extern std::string g_strDeviceSysVersion;
extern std::string g_strDeviceInfo;  // the device's model
extern int g_nDeviceKernelVersion;

// How texts of the current language are drawn. The language list sets these values, except `g_IsFontTTF`,
// which labels set for Arabic.
extern int8_t g_FontFixed;           // added to the font sizes of layouts, in design points
extern bool g_IsFontTTF;             // draw every label with the outline font
extern std::string g_strFontFolder;  // bitmap fonts of the language, ends in "/"
extern std::string g_strFontRoot;    // searched after `g_strFontFolder`

// Whether the language is Arabic, which is read from right to left.
bool IsArial();
// The sign between the groups of long numbers: "10 000", or "10,000" in traditional Chinese and Arabic.
char thousandsSign();

// Editions that are compiled in and switched off.
constexpr bool IsVelmoraVersion() { return false; }  // the partner's edition
constexpr bool IsVekIOSVersion() { return false; }   // for iOS
