#include "Classes/Platform/base/Globals.h"

uint8_t g_Lang = 0;
bool g_bAmazonLanguage = false;
uint32_t g_GameID = 0;
bool g_bLowConfig = false;
bool g_bDoCheckNotify = false;
std::string g_strDeviceSysVersion;
std::string g_strDeviceInfo;
int g_nDeviceKernelVersion = 0;
Fonts g_Fonts;

bool IsArial() { return g_Lang == 15; }
