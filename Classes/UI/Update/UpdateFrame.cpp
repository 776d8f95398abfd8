#include "Classes/UI/Update/UpdateFrame.h"

#include <algorithm>
#include <filesystem>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Newest.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Update/VersionManager.h"
#include "Classes/Platform/base/Packages.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Login/StartParts.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"
#include "engine/render/Texture.h"

namespace {

enum : uint32_t { TextDownloading = 556, TextUnpacking = 557 };
constexpr double DownloadShare = 0.7, UnpackShare = 0.3;  // of the progress bar
constexpr int Pictures = 5;                               // shown one after the other, as the bar fills
constexpr const char* EnglishPictures = "ui/res/load_bk/2/";

std::string packageFolder() { return engine::writablePath() + "QZ_Res_Dir/"; }

}  // namespace

// Declared in Packages.h, for the start of the game.
void InitPackages() {
    UpdateFrame::Init();
    VersionManager::Instance()->useInstalled();
}
void InitPackageUrl(const std::string& address, const std::string& version) {
    UpdateFrame::Instance()->InitPackageUrl(address, version);
}

void UpdateFrame::Init() {
    engine::makeFolder(packageFolder());
    RemoveSearchPath();
    engine::addSearchPath(packageFolder(), true);
}

void UpdateFrame::RemoveSearchPath() {
    auto paths = engine::searchPaths();
    std::erase(paths, packageFolder());
    engine::setSearchPaths(std::move(paths));
}

void UpdateFrame::reset() {
    std::error_code ignored;
    std::filesystem::remove_all(packageFolder(), ignored);
    AssetsManagerEx::deleteVersion();
    engine::makeFolder(packageFolder());
}

AssetsManagerEx& UpdateFrame::getAssetsManager() {
    static auto manager = engine::Ptr<AssetsManagerEx>::adopt(new AssetsManagerEx(packageFolder(), this));
    return *manager;
}

void UpdateFrame::InitPackageUrl(const std::string& address, const std::string& version) {
    getAssetsManager().setPackage(address, version);
}

void UpdateFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_background, "BackgroundImg");
    find(m_progress, "LoadCanvs.LoadProImg");
    find(m_percentLabel, "LoadCanvs.LoadPreLabel");
    find(m_tipLabel, "LoadCanvs.TipLabel");
    find(m_versionLabel, "LoadCanvs.VersionLabel");
    find(m_support, "ChatCanvas");
    onClick(m_support, &UpdateFrame::_supportClick, Silent);
}

void UpdateFrame::_setText() {
    BaseFrame::_setText();
    labelSupport(m_support);
    m_versionLabel->SetText(versionLine());
}

void UpdateFrame::_initData() {
    const int language = std::max(PlatformImpl::getInstance()->getSysLanguage(), 0);
    m_backgrounds = "ui/res/load_bk/" + std::to_string(language) + "/";
    m_phase = Downloading;
    m_tipLabel->SetTextId(TextDownloading);
    getAssetsManager().update();
    onProgress(getAssetsManager().GetPercent());
}

void UpdateFrame::onUpdateStatus(UpdateStatus status) {
    m_phase = status;
    m_tipLabel->SetTextId(status == Downloading ? TextDownloading : TextUnpacking);
    onProgress(0);
}

void UpdateFrame::onProgress(int percent) {
    m_percent = percent;
    if (IsShow()) draw();
}

void UpdateFrame::draw() {
    const double ofPhase = m_percent / 100.0;
    const double done = std::min(
        m_phase == Downloading ? DownloadShare * ofPhase : DownloadShare + UnpackShare * ofPhase, 1.0);
    m_progress->SetRatio(done, 1);
    m_percentLabel->SetText(engine::formatText("%d%%", int(done * 100 + 0.5)));
    constexpr int percentEach = 100 / Pictures;
    const int number = std::min(int(done * 100) / percentEach + 1, Pictures);
    const std::string picture = std::to_string(number) + ".jpg";
    const bool isTranslated = engine::exists(m_backgrounds + picture);
    m_background->SetImage((isTranslated ? m_backgrounds : EnglishPictures) + picture);
}

void UpdateFrame::onSuccess() {
    // Reads again what was read from the old files.
    readDataAgain();
    engine::TextureCache::removeAll();
    GameLogic::Instance()->SetGameState(StateLogin);
    LoginAgain();
}

void UpdateFrame::onError(ErrorCode) { AlertFrame::Instance()->Show(AlertUpdateFailed); }

void UpdateFrame::_supportClick(D_Control*) { openSupport(); }
