#include "Classes/UI/Mail/EmailFrame.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/MailMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"
#include "engine/base/Thumb.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr int BackSeconds = 6;  // until the player may go back from the loading screen

enum : uint32_t {
    TextReport = 1512,
    TextParcels = 34240,
    TextFriendly = 36532,
    TextFriendlyAttack = 36533,
    TextNoFriend = 36534,
    TextRaces = 37074,
    TextNoReports = 991920,
    TextReports = 991927
};

bool isPractice(const MSG_RESP_EMAILINFO_TEMP& report) {
    return report.kind == MSG_RESP_EMAILINFO_TEMP::Friendly;
}

}  // namespace

// --- The window

void EmailFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"},
                  {"EMailCanvss", "SocialCanvs", "GoodsCanvas"});
    m_tabs.setLook({.upperLabel = 58, .lowerLabel = 90});
    m_tabs.onChoose([this](int tab) { choose(tab); });
    m_menu.attach(this, "EMailCanvss.CanvasMenu");
    find(m_reports, "EMailCanvss.CanvasMain.BattleListBox");
    m_races.attach(this);
    m_parcels.attach(this);
    onClick(m_reports, &EmailFrame::_listClick, Silent);
    // Scrolling closes the menu, too, or it would cover another player's row.
    m_reports->AppendEvent(EvtInSight, bind(this, &EmailFrame::_listScroll));
    onClick("EMailCanvss.CanvasMenu.CanvasVisit", &EmailFrame::_menuClick);
    onClick("EMailCanvss.CanvasMenu.CanvasAttack", &EmailFrame::_menuClick);
    // The tabs take the place of the title.
    for (const char* title : {"TitleBkgCanvs", "TitleLabel"})
        if (D_Control* control = optional(title)) control->setVisible(false);
    if (!IsVelmoraVersion()) m_tabs.show(Races, false);
    m_tabs.select(Reports);
}

void EmailFrame::_setText() {
    FormBase::_setText();
    // When the layout is mirrored for another language, the tabs get their first positions back.
    if (!IsVelmoraVersion()) m_tabs.tab(Parcels)->setPosition(m_tabs.tab(Races)->getPosition());
    const std::pair<const char*, uint32_t> texts[] = {
        {"TitleLabel", TextReports},
        {"CanvasTab_1.Label", TextReports},
        {"CanvasTab_2.Label", TextRaces},
        {"CanvasTab_3.Label", TextParcels},
        {"EMailCanvss.CanvasMenu.CanvasVisit.Label", Texts::Visit},
        {"EMailCanvss.CanvasMain.TipLabel.Label", TextNoReports}};
    for (auto [path, id] : texts) setText(path, id);
    m_reports->RemoveAll();
    for (const MSG_RESP_EMAILINFO_TEMP& mail : playerMail->reports()) AppendItem(mail);
    m_races.setText();
    m_parcels.setText();
}

void EmailFrame::_initData() {
    FormBase::_initData();
    hideMenu();
    // Only the server knows the order of old and new reports: it sends them all again.
    if (playerMail->reports().empty() || playerMail->newCount() > 0) playerMail->RequestEmail();
    showTimes();
    ReflashGoodsEmailCount();
    m_races.open();
    showEmpty();
    const bool isFirstTime = m_parcels.load();
    if (isFirstTime) m_tabs.select(Reports);
    m_mayShowParcels = true;
    showParcelsFirst();
}

// Opens the page of parcels if the mail box is full, or if there are parcels and no reports. If the player
// has chosen a page since the window opened, that page stays open.
void EmailFrame::showParcelsFirst() {
    if (!m_mayShowParcels) return;
    const int parcels = playerMail->parcelCount();
    const bool hasReports = !playerMail->hasNoReports() || playerMail->newCount() > 0;
    const bool hasOnlyParcels = parcels > 0 && !hasReports;
    if (parcels >= Mail::MostParcels || hasOnlyParcels) choose(Parcels);
}

// Shows whether there are no reports, or they are still being loaded.
void EmailFrame::showEmpty() {
    const bool isEmpty = playerMail->reports().empty(), isKnown = playerMail->hasNoReports();
    show("EMailCanvss.CanvasMain.TipLabel", isEmpty && isKnown);
    show("EMailCanvss.CanvasMain.LabelLoading", isEmpty && !isKnown);
}

void EmailFrame::Refresh() {
    if (!IsShow()) return;
    showEmpty();
    showTimes();
    ReflashGoodsEmailCount();
    showParcelsFirst();
}

void EmailFrame::forgetReports() {
    hideMenu();
    if (layout()) m_reports->RemoveAll();
}

void EmailFrame::Close(bool animated) {
    m_requested = NoReport;
    m_parcels.land();
    FormBase::Close(animated);
}

void EmailFrame::ResetAll() {
    forgetReports();
    if (layout()) m_parcels.reset();
}

void EmailFrame::Update(float seconds) {
    if (IsShow()) m_races.update(seconds);
}

void EmailFrame::_closeClickEvt(D_Control* control) {
    if (!IsShow()) return;
    FormBase::_closeClickEvt(control);
    City::refreshBar();
}

void EmailFrame::choose(int tab) {
    m_requested = NoReport;
    m_mayShowParcels = false;
    m_tabs.select(tab);
    if (tab == Races) m_races.rebuild();
    if (tab != Parcels) return;
    ReflashGoodsEmailCount();
    m_parcels.load();
}

// --- Reports

// Updates the times in all rows, which stay when the window closes.
void EmailFrame::showTimes() {
    playerMail->growOlder();
    for (int i = 0; i < m_reports->Count(); ++i)
        if (const auto* mail = playerMail->report(m_reports->Data(i)->getTag()))
            m_reports->Data(i)->SetText("ItemCanvas.LabelTime", ageText(mail->age));
}

void EmailFrame::AppendItem(const MSG_RESP_EMAILINFO_TEMP& mail) {
    if (!layout()) return;
    D_Canvas* row = m_reports->Append();  // the list stays at its top, with the newest reports
    showEmpty();
    row->setTag(mail.id);
    auto* item = row->Find<D_Canvas>("ItemCanvas");
    showOutcome(item, mail);
    showLosses(item, mail);

    auto* report = item->Find<D_Canvas>("ReportCanvas");
    report->setTag(mail.id);
    report->SetText("Label", TextReport);
    onClick(report, &EmailFrame::_reportBtnClick);
    auto* center = item->Find<D_Canvas>("CenterCanvas");
    center->setTag(mail.id);
    onClick(center, &EmailFrame::_itemClick);
    item->SetText("LabelTime", ageText(mail.age));

    D_Control* play = item->Find("ImgPlay");
    play->setTag(mail.id);
    play->setVisible(GetMainPlayer()->GetRoleInfo().flags & ReplaysRaids);
    onClick(play, &EmailFrame::_replayBtnClick);
}

// Shows who has attacked, and how much he has destroyed.
void EmailFrame::showOutcome(D_Canvas* item, const MSG_RESP_EMAILINFO_TEMP& mail) {
    const int stars = starsOf(mail.result);
    for (const char* half : {"BkgCanvs.BkgImg_L", "BkgCanvs.BkgImg_R"})
        item->Find<D_Image>(half)->SetImage(stars ? "ui/res/report/email_bk_lose.png"
                                                  : "ui/res/report/email_bk_win.png");
    sayResult(item->Find<D_Label>("DefenseCanvas.Label"), mail);
    constexpr uint8_t won = 255, missed = 100;  // opacity of a star
    for (int i = 1; i <= 3; ++i)
        item->Find<D_Image>(formatText("StarCanvas.ImgStar_%d", i))->setOpacity(stars >= i ? won : missed);
    item->SetText("LabelDamage", formatText("%d%%", percentOf(mail.result)));

    auto* name = item->Find<D_Label>("CenterCanvas.TopCanvas.NameLabel");
    auto* practice = item->Find<D_Label>("CenterCanvas.TopCanvas.Label");
    name->SetText(text(mail.name));
    practice->setVisible(isPractice(mail));
    practice->SetTextId(TextFriendly);
    constexpr float gap = 10;
    placeBehind(name, practice, gap);
}

void EmailFrame::showLosses(D_Canvas* item, const MSG_RESP_EMAILINFO_TEMP& mail) {
    const auto showLoss = [&](const char* canvas, int resource, int32_t amount) {
        auto* loss = item->Find<D_Canvas>(canvas);
        loss->setVisible(!isPractice(mail));
        loss->Find("ImagePro")->setTag(resource);
        onClick(loss->Find("ImagePro"), &EmailFrame::_IconClick, Silent);
        loss->SetText("LabelNum", lossText(amount));
    };
    showLoss("MoneyCanvas", Resource::Coins, mail.money);
    showLoss("CrystalCanvas", Resource::Dew, mail.crystal);
}

void EmailFrame::sayResult(D_Label* label, const MSG_RESP_EMAILINFO_TEMP& mail) {
    const bool held = !starsOf(mail.result);
    label->SetTextId(held ? Texts::TownHeld : Texts::TownLost);
    label->SetColor(held ? Green : Red);
}

std::string EmailFrame::ageText(int64_t seconds) {
    constexpr int units = 1;  // "1d", not "1d3h"
    return formatText(GetTextInfo(Texts::Ago), FormateTimeTrim(std::max<int64_t>(seconds, 1), units));
}

std::string EmailFrame::lossText(int32_t amount) { return amount < 1 ? "0" : formatText("-%d", amount); }

void EmailFrame::askForReport(int32_t report) {
    m_requested = report;
    RequestReadEmail(report);
}

void EmailFrame::_reportBtnClick(D_Control* button) {
    hideMenu();  // the open menu may belong to another row
    askForReport(button->getTag());
}

void EmailFrame::_replayBtnClick(D_Control* button) {
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->report(button->getTag());
    if (!IsShow() || !mail) return;
    m_replayed = mail->id;
    InterludeFrame::Instance()->PlayStart(BackSeconds, this);
    Interlude::whenCovered([this] { Close(false); });
    VideoFileManager::Instance()->RequestDownload(mail->video, VideoOfMail);
}

void EmailFrame::ReplayBack(int result) {
    if (result == ReplayEnded) return askForReport(m_replayed);
    InterludeFrame::Instance()->PlayEnd();
    ShowFrame();
    say(Texts::NoReplay);
}

// --- The menu of a report

void EmailFrame::hideMenu() {
    m_menu.hide();
    m_inMenu = 0;
}

void EmailFrame::_listClick(D_Control*) { hideMenu(); }

// The list also follows a thumb that rolls a little while it taps an entry of the menu.
void EmailFrame::_listScroll(D_Control*) {
    const float way = std::abs(m_reports->GetViewOffset().y - m_offsetOfMenu);
    if (way >= thumb::inWindow(thumb::Roll, Director::winSize())) hideMenu();
}

void EmailFrame::_itemClick(D_Control* center) {
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->report(center->getTag());
    if (!mail) return;
    if (m_menu.isShown()) return hideMenu();
    m_inMenu = mail->id;
    m_offsetOfMenu = m_reports->GetViewOffset().y;
    m_menu.canvas()->SetText("CanvasAttack.Label", isPractice(*mail) ? TextFriendlyAttack : Texts::Attack);
    m_menu.showBelow(static_cast<D_Canvas*>(center)->Find("TopCanvas"));
}

void EmailFrame::_menuClick(D_Control* entry) {
    if (entry->GetName() == "CanvasAttack")
        return ReviveHeroFrame::Instance()->CheckRevive(this, [this](bool revive) { _attackRevive(revive); });
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->report(m_inMenu);
    if (!mail) return;
    const int64_t user = mail->userId;
    m_menu.hide();  // so that the window opens without the menu after the visit
    GetMainPlayer()->VisitPlayer(user, EntranceMail);
    Interlude::whenCovered([this] { Close(false); });
}

void EmailFrame::_attackRevive(bool revive) {
    Player* player = GetMainPlayer();
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->report(m_inMenu);
    if (!mail) return;
    if (!revive && !player->CheckBattle()) return say(Texts::NoFighters);
    m_menu.hide();
    m_requested = NoReport;  // it would open over the battle
    if (isPractice(*mail)) {
        if (!playerFriends->GetFriendChatUserInfo(mail->userId)) return say(TextNoFriend);
        return playerFriends->PlayerFriend(mail->userId, EntranceMail, revive);
    }
    if (player->GetProtectEndTime())
        AlertFrame::Instance()->Show(AlertEndsProtection, {mail->userId, EntranceMail, revive}, this);
    else
        player->AttackPlayer(mail->userId, EntranceMail, revive);
}

// --- The pages of parcels and races

void EmailFrame::ReflashGoodsItems() {
    if (layout()) m_parcels.rebuild();
}
void EmailFrame::RemoveGoodsItem(int32_t parcel) {
    if (layout()) m_parcels.remove(parcel);
}
void EmailFrame::ReflashGoodsEmailCount() {
    if (layout()) m_parcels.showCount();
}
void EmailFrame::ReflashVelmoraFriendInfo(int64_t friendId) {
    if (IsShow()) m_races.showFriend(friendId);
}
