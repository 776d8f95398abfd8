// Reads and writes user.tp, the file with the player's account and settings on this device.
#include <json/json.h>

#include <algorithm>
#include <cstdlib>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Auth/VekUms.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/JsonValues.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "engine/java/Java.h"

namespace {

constexpr const char* FileName = "user.tp";
constexpr int KeyLasts = 27 * 86'400;  // seconds; less than the game asks the account service to keep the key
// A device with such an old system and so little memory has the light presentation by default.
constexpr int OldSystem = 2'300'500;     // version 2.3.5
constexpr int LittleMemory = 1'048'575;  // KB, just below 1 GB

// Begins an encrypted access key, which only this device can read. Files of earlier versions have the plain
// key.
constexpr std::string_view Protected = "device:";

std::string decryptKey(const std::string& stored) {
    if (!stored.starts_with(Protected)) return stored;
    return engine::unprotectText(stored.substr(Protected.size()));
}

// Returns "" if the device can't encrypt: then the key isn't stored.
std::string encryptKey(const std::string& key) {
    const std::string secret = key.empty() ? "" : engine::protectText(key);
    return secret.empty() ? "" : std::string(Protected) + secret;
}

int64_t number(const std::string& text) { return std::strtoll(text.c_str(), nullptr, 10); }

void readAccount(const Json::Value& file) {
    AuthManager& account = *AuthManager::Instance();
    if (int64_t id = number(jsonText(file, "UserID")); id > 0) GetMainPlayer()->SetUserId(id);
    constexpr bool fromFile = true;
    account.SetAccessKey(decryptKey(jsonText(file, "Access")), fromFile);
    account.isBound = jsonInt(file, "Bind") > 0;
    account.boundDevices = jsonText(file, "BindToVekByKeys");
    account.keyTime = jsonInt(file, "AccessKeyTime");
    g_nAppLastNoticeTime = jsonInt(file, "AppLastNoticeTime");
}

void readLockedHeroes(const Json::Value& users) {
    if (!users.isArray()) return;
    g_mapUserCacheData.clear();
    for (const Json::Value& user : users) {
        const int64_t id = number(jsonText(user, "UserID"));
        if (id <= 0) continue;
        std::vector<std::string> heroes;
        SplitStdString(jsonText(user, "Hero"), ";", heroes);
        std::set<int>& locked = g_mapUserCacheData[id] = {};
        for (const std::string& hero : heroes)
            if (int64_t heroId = number(hero); heroId > 0) locked.insert(int(heroId));
    }
}

// A new value is written here, and read in `_openLocalFile`. The version, the device's id ("MacAddress") and
// the two values that begin with "Ums" are only written.
void writeUserFile() {
    const Player& player = *GetMainPlayer();
    const AuthManager& account = *AuthManager::Instance();
    const AudioManager& audio = *AudioManager::Instance();
    if (player.GetUserId() <= 0) return;

    g_nLoginTime = std::max<int64_t>(g_nLoginTime, player.GetServerTime());
    Json::Value file;
    file["Version"] = PlatformImpl::getInstance()->GameVersion();
    file["GameCenterID"] = account.gameCenterId;
    file["UserType"] = player.userType;
    file["UserName"] = player.userName;
    file["UserID"] = std::to_string(player.GetUserId());
    file["Access"] = encryptKey(account.GetAccessKey());
    file["MacAddress"] = account.deviceId;
    file["Bind"] = int(account.isBound);
    file["BindToVekByKeys"] = account.boundDevices;
    file["BackgroundMusic"] = int(audio.playsMusic());
    file["EffectMusic"] = int(audio.playsEffects());
    file["LowConfig"] = int(g_bLowConfig);
    file["HeroMethod"] = player.heroesAsItems;
    file["LoginTime"] = g_nLoginTime;
    file["AccessKeyTime"] = account.keyTime;
    file["AppLastNoticeTime"] = g_nAppLastNoticeTime;
    file["UmsIndex"] = VekUms::Instance().index;
    file["UmsDate"] = VekUms::Instance().date;
    file["GMail"] = account.googleMail;
    file["HeroLock"] = Json::Value(Json::arrayValue);
    for (const auto& [id, heroes] : g_mapUserCacheData) {
        Json::Value user;
        user["UserID"] = std::to_string(id);
        std::string list;
        for (int hero : heroes) list += std::to_string(hero) + ';';
        user["Hero"] = list;
        file["HeroLock"].append(user);
    }
    Json::StreamWriterBuilder compact;
    compact["indentation"] = "";
    if (!engine::writeFile(engine::writablePath() + FileName, Json::writeString(compact, file)))
        engine::log("%s can't be written: the player's choices are lost with this run", FileName);
}

}  // namespace

bool _openLocalFile() {
    if (Version_StrToInt(g_strDeviceSysVersion) <= OldSystem &&
        PlatformImpl::getInstance()->GetCurrentMemory() <= LittleMemory)
        g_bLowConfig = true;

    auto bytes = engine::readFile(engine::writablePath() + FileName);
    Json::Value file;
    if (!bytes || !CreateJsonValue(*bytes, file) || !file.isObject()) return false;

    // Without a valid value, most settings become 0 or empty. Music, sound effects and `g_bLowConfig` stay as
    // they are.
    Player& player = *GetMainPlayer();
    AuthManager& account = *AuthManager::Instance();
    AudioManager& audio = *AudioManager::Instance();
    account.gameCenterId = jsonText(file, "GameCenterID");
    player.userType = uint8_t(jsonInt(file, "UserType"));
    player.userName = jsonText(file, "UserName");
    if (!isSimplifiedChinese())
        readAccount(file);  // with simplified Chinese, the store's login returns the account each time
    constexpr bool save = false;
    audio.SetPlayBackgroundAudio(jsonInt(file, "BackgroundMusic", audio.playsMusic()) > 0, save);
    audio.SetPlayEffectAudion(jsonInt(file, "EffectMusic", audio.playsEffects()) > 0, save);
    g_bLowConfig = jsonInt(file, "LowConfig", g_bLowConfig) > 0;
    player.heroesAsItems = int(jsonInt(file, "HeroMethod"));
    g_nLoginTime = jsonInt(file, "LoginTime");
    account.googleMail = jsonText(file, "GMail");
    readLockedHeroes(file["HeroLock"]);

    const bool isKeyOld = engine::Time::calendar() - account.keyTime > KeyLasts;
    if (isKeyOld) {  // the player logs in anew
        player.SetUserId(0);
        account.SetAccessKey("");
    }
    return true;
}

void InstallUserFile() { writeLocalFile = writeUserFile; }
