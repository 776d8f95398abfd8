#include "Classes/UI/Update/VersionFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Update/VersionManager.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextDownload = 994322,
    TextVersionError = 994323,
    TextDownloading = 994324,
    TextDownloadError = 994325,
    TextVersionVerify = 994326,
    TextCopying = 994327
};

// The text on the button.
uint32_t tipOf(VersionManager::State state) {
    switch (state) {
        case VersionManager::Offered: return TextDownload;
        case VersionManager::Refused: return TextVersionError;
        case VersionManager::Downloading: return TextDownloading;
        case VersionManager::Failed: return TextDownloadError;
        case VersionManager::None:
        case VersionManager::Checking:
        case VersionManager::Accepted:
        case VersionManager::Copying:
        case VersionManager::Done: break;
    }
    return TextVersionVerify;
}

}  // namespace

void VersionFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_tip, "TipCanvs");
    find(m_tipLabel, "TipCanvs.TipLabel");
    find(m_update, "UpdateCanvs");
    find(m_updateLabel, "UpdateCanvs.TipLabel");
    find(m_progress, "UpdateCanvs.UpdateProgress");
    onClick(m_tip, &VersionFrame::_clickEvt, Silent);
}

void VersionFrame::_clickEvt(D_Control*) { VersionManager::Instance()->RequestDownload(); }

void VersionFrame::Fresh() {
    const auto state = VersionManager::Instance()->GetState();
    if (state == VersionManager::None || state == VersionManager::Accepted || state == VersionManager::Done) {
        if (IsShow()) Close();
        return;
    }
    openOrUpdate();
}

void VersionFrame::_initData() {
    BaseFrame::_initData();
    const VersionManager& manager = *VersionManager::Instance();
    const auto state = manager.GetState();
    const bool isCopying = state == VersionManager::Copying, isOffered = state == VersionManager::Offered;
    m_tip->setVisible(!isCopying);
    m_update->setVisible(isCopying);
    m_tip->SetBackground(ImgFile, isOffered ? "ui/res/button/btn_green.png" : "ui/res/button/btn_gray.png");
    m_tip->SetTouchEnable(isOffered);
    m_tipLabel->SetTextId(tipOf(state));
    m_updateLabel->SetText(engine::formatText(GetTextInfo(TextCopying), manager.copied(), manager.listed()));
    m_progress->SetMaximum(int(manager.listed()));
    m_progress->SetContentValue(int(manager.copied()));
}
