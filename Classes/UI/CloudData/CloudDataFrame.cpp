#include "Classes/UI/CloudData/CloudDataFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/CloudData/CloudDataManager.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/LocalData/LocalFileManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextTitle = 34671,
    TextLastBackup = 34672,
    TextUpload = 34674,
    TextDownload = 34675,
    TextWaitDownload = 34676,
    TextNoBackup = 34677,
    TextUploading = 34678,
    TextDownloading = 34679,
    TextNotSaved = 34680,
    TextWaitUpload = 34681,
    TextOffer = 34684,
    TextNotRestored = 555,
};

MSG_RESP_BUILDINGBACKTIME lastBackup() { return GetMainPlayer()->GetReply<MSG_RESP_BUILDINGBACKTIME>(); }
bool hasBackup() { return lastBackup().date > 0; }

std::string timeText(const MSG_RESP_BUILDINGBACKTIME& backup) {
    const int year = backup.date / 10'000, month = backup.date / 100 % 100, day = backup.date % 100;
    const int hour = backup.time / 3'600, minute = backup.time / 60 % 60;
    return engine::formatText("%04d-%02d-%02d %02d:%02d", year, month, day, hour, minute);
}

}  // namespace

void CloudDataFrame::Button::show(const std::string& text, bool enabled) {
    canvas->Find<D_Label>("Txt")->SetText(text);
    canvas->Find<D_Image>("Img")->SetGray(!enabled);
    canvas->SetTouchEnable(enabled);
}

bool CloudDataFrame::CheckShow() {
    const int64_t user = GetMainPlayer()->GetUserId();
    m_mayOffer = !IsShow() && CloudDataManager::Instance()->GetCurState() == CloudIdle &&
                 !LocalFileManager::Instance()->GetUserXmlStrData(LocalHomeLayout, user);
    m_offers = m_mayOffer && hasBackup();
    return m_offers;
}

void CloudDataFrame::offer() {
    if (m_offers) Show();
}

void CloudDataFrame::lastBackupKnown() {
    const bool isEditing = GameLogic::Instance()->GetState() == StateLayoutEdit;
    const bool offersNow = m_mayOffer && !IsShow() && hasBackup() && isEditing;
    m_mayOffer = false;
    if (!offersNow) return Reflash();
    m_offers = true;
    Show();
}

void CloudDataFrame::Reflash() {
    if (IsShow()) _initData();
}

void CloudDataFrame::_initUI() {
    FormBase::_initUI();
    find(m_upload.canvas, "UploadCanvs");
    find(m_download.canvas, "DownloadCanvs");
    find(m_text, "TxtLabel");
    for (D_Canvas* canvas : {m_upload.canvas, m_download.canvas}) onClick(canvas, &CloudDataFrame::_clickEvt);
}

void CloudDataFrame::_initData() {
    const int64_t user = GetMainPlayer()->GetUserId();
    CloudDataManager* cloud = CloudDataManager::Instance();
    const bool isOtherUser = std::exchange(m_user, user) != user;
    // Ends the transfer that another player has begun. `CloudDataManager::changed` then calls this function
    // again.
    if (isOtherUser && cloud->GetCurState() != CloudIdle) return cloud->ResetAll();

    const E_CloudData_State state = cloud->GetCurState();
    const bool offers = std::exchange(m_offers, false);
    SetTitle(GetTextInfo(TextTitle));
    m_upload.show(GetTextInfo(state == CloudUploading ? TextUploading : TextUpload), !offers);
    m_download.show(GetTextInfo(state == CloudDownloading ? TextDownloading : TextDownload), hasBackup());
    if (!hasBackup())
        m_text->SetTextId(TextNoBackup);
    else if (offers)
        m_text->SetText(GetTextInfo(TextOffer));
    else
        m_text->SetText(engine::formatText(GetTextInfo(TextLastBackup), timeText(lastBackup())));
}

bool CloudDataFrame::isBusy() {
    const auto state = CloudDataManager::Instance()->GetCurState();
    if (state == CloudIdle) return false;
    say(state == CloudUploading ? TextWaitUpload : TextWaitDownload);
    return true;
}

void CloudDataFrame::_clickEvt(D_Control* control) {
    if (isBusy()) return;
    CloudDataManager* cloud = CloudDataManager::Instance();
    if (control == m_upload.canvas) {
        if (cloud->beforeUpload) cloud->beforeUpload();
        if (!cloud->RequestUpload()) say(TextNotSaved);
    } else if (!cloud->RequestDownload()) {
        say(TextNotRestored);
    }
}

void CloudDataFrame::_closeClickEvt(D_Control* control) {
    if (!isBusy()) FormBase::_closeClickEvt(control);
}
