#include "Classes/Platform/base/Globals.h"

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

bool IsArial() { return g_Lang == 15; }
char thousandsSign() { return g_Lang == 1 || IsArial() ? ',' : ' '; }
