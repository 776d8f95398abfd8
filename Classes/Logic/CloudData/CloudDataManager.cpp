#include "Classes/Logic/CloudData/CloudDataManager.h"

#include <json/json.h>

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/CloudBackups.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/JsonValues.h"
#include "Classes/Platform/base/Packing.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/CurlClient.h"
#include "engine/files/Files.h"

namespace {

constexpr const char* Folder = "CloudData/";
constexpr int UploadSeconds = 30;

enum : uint32_t { TextDamaged = 555, TextNotSaved = 34680, TextRestored = 34682, TextSaved = 34683 };

std::string pathOf(const std::string& name) { return engine::writablePath() + Folder + name; }

}  // namespace

CloudDataManager* CloudDataManager::Instance() {
    static CloudDataManager manager;
    return &manager;
}

void CloudDataManager::enter(E_CloudData_State state) {
    m_state = state;
    changed();
}

void CloudDataManager::end(uint32_t text) {
    say(text);
    enter(CloudIdle);
}

std::string CloudDataManager::_getFileName() { return backupNameOf(ownId()); }

// --- Saving

bool CloudDataManager::RequestUpload() {
    const int64_t user = ownId();
    const auto* layouts = LocalFileManager::Instance()->GetUserXmlStrData(LocalHomeLayout, user);
    const std::string& address = clientConfig().cloudPush;
    if (m_state != CloudIdle || address.empty() || !layouts || !CreateFolder(Folder)) return false;

    const std::string name = _getFileName(), file = pathOf(name);
    if (!LocalFileManager::SaveFile({{user, *layouts}}, file)) return false;
    const bool packed = engine::writeFile(file + ".gz", Packing::pack(engine::readFile(file).value_or("")));
    engine::removeFile(file);
    if (!packed) return false;

    enter(CloudUploading);
    CurlRequest request;
    request.type = CurlRequest::Post;
    request.url = address + "?g_id=" + std::to_string(g_GameID);
    request.fieldName = "video";  // the same name as for videos of battles
    request.filePath = file + ".gz";
    request.tag = name;
    request.totalSeconds = UploadSeconds;
    m_transfer = name;
    CurlClient::getInstance()->send(std::move(request),
                                    [this](const CurlResponse& r) { _uploadComplete(r); });
    return true;
}

bool CloudDataManager::endIfOutdated(const CurlResponse& response) {
    const std::string& tag = response.request.tag;
    if (tag == _getFileName()) return false;
    if (tag == m_transfer) enter(CloudIdle);
    return true;
}

void CloudDataManager::_uploadComplete(const CurlResponse& response) {
    if (endIfOutdated(response)) return;
    Json::Value answer;
    constexpr int noCode = -1;
    const bool isSaved = response.succeeded && CreateJsonValue(response.body, answer) &&
                         jsonAnyInt(answer, "errcode", noCode) == 0;
    if (!isSaved) return end(TextNotSaved);
    engine::removeFile(response.request.filePath);
    send(request(1056, BackupWasMade));
    end(TextSaved);
    done();
}

void CloudDataManager::askLastBackup() {
    if (!std::exchange(m_asked, true)) send(request(1056, AskLastBackup));
}

// --- Restoring

bool CloudDataManager::RequestDownload() {
    const std::string& address = clientConfig().cloudPull;
    if (m_state != CloudIdle || address.empty()) return false;
    enter(CloudDownloading);
    CurlRequest request;
    request.type = CurlRequest::Get;
    m_transfer = _getFileName();
    request.tag = m_transfer;
    request.url = address + "?video=" + request.tag + ".gz&g_id=" + std::to_string(g_GameID);
    CurlClient::getInstance()->send(std::move(request),
                                    [this](const CurlResponse& r) { _downloadComplete(r); });
    return true;
}

void CloudDataManager::_downloadComplete(const CurlResponse& response) {
    if (endIfOutdated(response)) return;
    auto bytes = response.succeeded ? Packing::unpack(response.body) : std::nullopt;
    const std::string file = pathOf(response.request.tag);
    UserEntries entries;
    if (bytes && CreateFolder(Folder) && engine::writeFile(file, *bytes)) {
        entries = LocalFileManager::LoadFile(file);
        engine::removeFile(file);
    }
    const auto mine = entries.find(ownId());
    if (mine == entries.end()) return end(TextDamaged);  // no layouts of this account have arrived

    UserLocalData* data = UserLocalData::Instance();
    data->SetUserLocalData(LocalHomeLayout, mine->second);
    data->SetChanged(LocalHomeLayout);
    data->FlushData(LocalHomeLayout);
    if (restored) restored();
    end(TextRestored);
    done();
}
