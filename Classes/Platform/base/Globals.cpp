#include "Classes/Platform/base/Globals.h"

#include "Classes/Platform/base/Languages.h"

uint8_t g_Lang = 0;
bool g_bAmazonLanguage = false;
uint32_t g_GameID = 0;
int32_t g_nResVersion = 0;
bool g_bLowConfig = false;
bool g_RemoveUnusedTextures = true;
bool g_bDoCheckNotify = false;
bool g_bKeepQuiet = false;
bool g_bMonsterAtk = true;
std::string g_strMonsterTime;
std::string g_strDeviceSysVersion;
std::string g_strDeviceInfo;
int g_nDeviceKernelVersion = 0;
int8_t g_FontFixed = 0;
bool g_IsFontTTF = false;
std::string g_strFontFolder;
std::string g_strFontRoot;

bool IsArial() { return g_Lang == Language::Arabic; }
char thousandsSign() { return g_Lang == Language::Chinese || IsArial() ? ',' : ' '; }
