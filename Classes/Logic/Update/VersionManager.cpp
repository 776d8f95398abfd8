#include "Classes/Logic/Update/VersionManager.h"

#include <tinyxml2.h>

#include <filesystem>
#include <string_view>

#include "Classes/Data/Newest.h"
#include "Classes/Data/TableRegistry.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/Stage.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"

namespace {

constexpr const char* Folder = "tmp/";  // where `Tinyxml_loader` searches for updated files
// Written when all files of an update were copied: the version of the game, a space, and the update's name.
constexpr const char* Mark = "tmp/installed";
constexpr double ConnectSeconds = 3, SilentSeconds = 2;

// Whether `name`, which comes from the server, is a zip file without a path. Others could replace files of
// the game.
bool isPlainZip(const std::string& name) {
    constexpr std::string_view ending = ".zip";
    return name.size() > ending.size() && name.ends_with(ending) &&
           name.find_first_of("/\\?") == std::string::npos;
}

std::string installed() { return engine::readFile(engine::writablePath() + Mark).value_or(""); }
std::string markOf(const std::string& update) { return VersionManager::GetVersion() + ' ' + update; }

void removeInstalled() {
    std::error_code ignored;
    std::filesystem::remove_all(engine::writablePath() + Folder, ignored);
}

}  // namespace

VersionManager* VersionManager::Instance() {
    static VersionManager manager;
    return &manager;
}

std::string VersionManager::GetVersion() { return PlatformImpl::getInstance()->GameVersion(); }

void VersionManager::useInstalled() {
    g_bLoadDBFormTmp = installed().starts_with(markOf(""));
    if (!g_bLoadDBFormTmp) removeInstalled();
}

void VersionManager::enter(State state) {
    m_state = state;
    if (state == Refused) engine::note("update: this version is refused");
    if (state == Failed) engine::note("update: %s can't be installed", m_zip.c_str());
    changed();
    GameLogic& game = *GameLogic::Instance();
    // A town that is shown, or still loading, was made with the old tables.
    if (state == Done && (GetMainPlayer()->IsLogined() || game.GetState() == StateLoading))
        return LoginAgain();
    if (state == Accepted || state == Done) game.ConnectGameSrv();
}

void VersionManager::forgetOffer() {
    if (m_state == Offered) enter(None);
}

void VersionManager::RespVersionValid(const MSG_RESP_VERSION_VALID& m) {
    if (m.result == m.VersionIsAccepted) return enter(Accepted);
    if (m.result != m.UpdateIsOffered) return enter(Refused);
    // A login that was repeated during the download offers the update again.
    if (m_state == Downloading || m_state == Copying) return changed();
    m_address = text(m.address);
    m_zip = m_address.substr(m_address.rfind('/') + 1);
    if (installed() == markOf(m_zip)) return enter(None);  // the login goes on
    if (isPlainZip(m_zip)) {
        engine::note("update: %s is offered", m_zip.c_str());
        return enter(Offered);
    }
    engine::log("update: no zip file at %s", m_address.c_str());
    enter(Refused);
}

void VersionManager::RequestDownload() {
    if (m_state != Offered) return;
    enter(Downloading);
    engine::HttpRequest request;
    request.url = m_address;
    request.connectSeconds = ConnectSeconds;
    request.readSeconds = SilentSeconds;
    engine::fetch(std::move(request), [this](const engine::HttpResponse& response) { downloaded(response); });
}

void VersionManager::downloaded(const engine::HttpResponse& response) {
    const std::string zip = engine::writablePath() + m_zip;
    if (!response.ok() || !engine::writeFile(zip, response.body)) return enter(Failed);
    // An update replaces the one before as a whole, so that all players have the same tables.
    removeInstalled();
    g_bLoadDBFormTmp = false;  // the tables that are in memory are used until all files are copied
    if (!CreateFolder(Folder)) return enter(Failed);

    m_files.clear();
    m_next = 0;
    tinyxml2::XMLDocument list;
    auto bytes = engine::readZipEntry(zip, "info.xml");
    m_isWhole =
        bytes && list.Parse(bytes->data(), bytes->size()) == tinyxml2::XML_SUCCESS && list.RootElement();
    if (m_isWhole)
        for (auto row = list.RootElement()->FirstChildElement(); row; row = row->NextSiblingElement())
            if (const char* file = row->Attribute("File")) m_files.emplace_back(file);
    enter(Copying);
    Stage::Instance()->UpdateGame();
}

bool VersionManager::UpdateFile() {
    if (m_state != Copying) return true;
    const std::string zip = engine::writablePath() + m_zip;
    if (m_next == m_files.size()) {
        engine::removeFile(zip);
        if (m_isWhole) {
            engine::writeFile(engine::writablePath() + Mark, markOf(m_zip));
            engine::note("update: %s is installed", m_zip.c_str());
        } else {
            // Its other files are used until the game ends. Each login offers the update again.
            engine::log("update: %s is damaged", m_zip.c_str());
        }
        g_bLoadDBFormTmp = true;
        readDataAgain();
        enter(Done);
        return true;
    }
    const std::string& name = m_files[m_next++];
    auto bytes = engine::staysInside(name) ? engine::readZipEntry(zip, name) : std::nullopt;
    if (!bytes) {
        engine::log("update: passed over %s", name.c_str());
        m_isWhole = false;
    } else {
        const std::string target = engine::writablePath() + Folder + name;
        if (!engine::makeFolder(std::filesystem::path(target).parent_path().string()) ||
            !engine::writeFile(target, *bytes)) {
            enter(Failed);
            return true;
        }
    }
    changed();
    return false;
}
