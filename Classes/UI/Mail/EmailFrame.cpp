#include "Classes/UI/Mail/EmailFrame.h"

#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/DateText.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Net/NetCenter/MailMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int EntranceMail = 1;
constexpr int Day = 86'400, GoodsKept = 7 * Day;
constexpr int InterludeSeconds = 6;  // until the player may turn back
constexpr Color3 Lost{250, 93, 38}, Held{143, 255, 53};

enum : uint32_t {
    TextReport = 1512,
    TextParcels = 34240,
    TextKeptUntil = 34242,
    TextNoParcels = 34746,
    TextTakeAllHint = 34914,
    TextTakeAll = 34916,
    TextFriendly = 36532,
    TextFriendlyAttack = 36533,
    TextRacesTaken = 37046,
    TextNoFriend = 36534,
    TextSocial = 37074,
    TextEnoughRaces = 37072,
    TextAccept = 34180,
    TextGivesRace = 31340,
    TextNewDayIn = 31341,
    TextNoReports = 991920,
    TextReports = 991927
};

// What is in a parcel. Of resources the first positive amount stands for all of them.
::Goods contentOf(const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    using Parcel = MSG_RESP_GOODSEMAILINFO_TEMP;
    constexpr int32_t resources[] = {RewardMoney, RewardCrystal, RewardHonor, RewardKeepsakes, RewardCredits};
    switch (mail.kind) {
        case Parcel::Item: return {RewardItem, mail.goods(), mail.count()};
        case Parcel::HeroItself: return {RewardHero, mail.goods(), 1};
        case Parcel::HeroChips: return {RewardHeroSoul, mail.goods(), mail.count()};
        case Parcel::Pet: return {RewardPet, mail.goods(), mail.count()};
        case Parcel::Resources:
            for (size_t i = 0; i < std::size(resources); ++i)
                if (mail.values[i] > 0) return {resources[i], 0, mail.values[i]};
            return {RewardMoney, 0, 0};
        default: return {};
    }
}

std::string commentOf(const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    constexpr uint32_t reasons[] = {34258, 34561, 40020};
    const auto code = uint8_t(mail.comment[0]);
    if (mail.kind == MSG_RESP_GOODSEMAILINFO_TEMP::Item && code >= 1 && code <= std::size(reasons))
        return GetTextInfo(reasons[code - 1]);
    return text(mail.comment);
}

}  // namespace

// --- The box

void EmailFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"},
                  {"EMailCanvss", "SocialCanvs", "GoodsCanvas"});
    m_tabs.setLook({90, 70, 58, 90});
    m_tabs.onChoose([this](int tab) { choose(tab); });
    m_menu.attach(this, "EMailCanvss.CanvasMenu");
    find(m_battles, "EMailCanvss.CanvasMain.BattleListBox");
    find(m_social, "SocialCanvs.CanvasMain.ListBox");
    find(m_goods, "GoodsCanvas.CanvasMain.GoodsListBox");
    onClick(m_battles, &EmailFrame::_listClick, Silent);
    onClick("EMailCanvss.CanvasMenu.CanvasVisit", &EmailFrame::_menuClick);
    onClick("EMailCanvss.CanvasMenu.CanvasAttack", &EmailFrame::_menuClick);
    onClick("GoodsCanvas.CanvasMain.GetGoodsAllCanvs.GetGoodsAllBtn", &EmailFrame::_GetGoodsAllCanvsClick);
    // The tabs stand in the place of the title.
    for (const char* title : {"TitleBkgCanvs", "TitleLabel"})
        if (D_Control* control = optional(title)) control->setVisible(false);
    if (!IsVelmoraVersion()) m_tabs.show(Social, false);
    m_tabs.select(Battles);
}

void EmailFrame::_setText() {
    FormBase::_setText();
    // Each turn of the layout puts the tabs back.
    if (!IsVelmoraVersion()) m_tabs.tab(Goods)->setPosition(m_tabs.tab(Social)->getPosition());
    const std::pair<const char*, uint32_t> texts[] = {
        {"TitleLabel", TextReports},
        {"CanvasTab_1.Label", TextReports},
        {"CanvasTab_2.Label", TextSocial},
        {"CanvasTab_3.Label", TextParcels},
        {"SocialCanvs.CanvasMain.SocialInfoCanvs.AcceptCanvs.TxtLabel", TextRacesTaken},
        {"SocialCanvs.CanvasMain.SocialInfoCanvs.TimeCanvs.TxtLabel", TextNewDayIn},
        {"EMailCanvss.CanvasMenu.CanvasVisit.Label", Texts::Visit},
        {"EMailCanvss.CanvasMain.TipLabel.Label", TextNoReports},
        {"GoodsCanvas.CanvasMain.TipLabel.Label", TextNoParcels},
        {"GoodsCanvas.CanvasMain.GetGoodsAllCanvs.GetAllTipLabel", TextTakeAllHint},
        {"GoodsCanvas.CanvasMain.GetGoodsAllCanvs.GetGoodsAllBtn.Label", TextTakeAll}};
    for (auto [path, id] : texts) setText(path, id);
    m_battles->RemoveAll();
    for (const MSG_RESP_EMAILINFO_TEMP& mail : playerMail->battles()) AppendItem(mail);
    ReflashGoodsItems();
}

void EmailFrame::_initData() {
    FormBase::_initData();
    Player* player = GetMainPlayer();
    hideMenu();
    // Where new reports stand among the old ones only the server knows: it lists them all again.
    if (playerMail->battles().empty() || playerMail->newCount() > 0) {
        m_battles->RemoveAll();
        playerMail->RequestEmail();
    }
    ReflashGoodsEmailCount();
    _reflashSocialNum();
    m_daily = float(Day - player->GetServerTime() % Day);
    Update(0);
    show("EMailCanvss.CanvasMain.TipLabel", playerMail->battles().empty());
    if (!m_goodsLoaded) {
        m_tabs.select(Battles);
        prepareGoods();
    }
    m_leads = true;
    leadToParcels();
}

// Nobody is left before an empty page when a parcel waits on the other, or when there are too many of them.
void EmailFrame::leadToParcels() {
    const bool noReports = playerMail->hasNoReports() && !playerMail->newCount();
    const int parcels = playerMail->goodsCount();
    if (m_leads && (parcels >= Mail::MostGoods || (noReports && parcels))) choose(Goods);
}

void EmailFrame::Refresh() {
    if (!IsShow()) return;
    ReflashGoodsEmailCount();
    leadToParcels();
}

void EmailFrame::ResetAll() {
    if (!std::exchange(m_goodsLoaded, false)) return;
    m_battles->RemoveAll();
    m_goods->RemoveAll();
}

void EmailFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (m_daily < seconds) {
        m_daily += Day;
        racingFriends->newDay();
        rebuildSocial();
    }
    m_daily -= seconds;
    if (auto* label = optional<D_Label>("SocialCanvs.CanvasMain.SocialInfoCanvs.TimeCanvs.NumLabel"))
        label->SetText(FormateDateTime(int64_t(m_daily)));
}

void EmailFrame::_closeClickEvt(D_Control* control) {
    if (!IsShow()) return;
    FormBase::_closeClickEvt(control);
    City::refreshBar();
}

void EmailFrame::choose(int tab) {
    m_leads = false;
    m_tabs.select(tab);
    if (tab == Social) rebuildSocial();
    if (tab != Goods) return;
    ReflashGoodsEmailCount();
    if (!m_goodsLoaded) prepareGoods();
}

// --- Reports

void EmailFrame::AppendItem(const MSG_RESP_EMAILINFO_TEMP& mail) {
    if (!layout()) return;
    D_Canvas* row = m_battles->Append();  // the newest stay in sight
    if (!row) return;
    show("EMailCanvss.CanvasMain.TipLabel", false);
    row->setTag(mail.id);
    auto* item = row->Find<D_Canvas>("ItemCanvas");
    const uint16_t flag = Player::GetWinFlag(mail.result);
    const int stars = flag >> 8, percent = flag & 0xFF;
    for (const char* half : {"BkgCanvs.BkgImg_L", "BkgCanvs.BkgImg_R"})
        item->Find<D_Image>(half)->SetImage(stars ? "ui/res/report/email_bk_lose.png"
                                                  : "ui/res/report/email_bk_win.png");
    sayResult(item->Find<D_Label>("DefenseCanvas.Label"), mail);
    for (int i = 1; i <= 3; ++i)
        item->Find<D_Image>(formatText("StarCanvas.ImgStar_%d", i))->setOpacity(stars < i ? 100 : 255);
    item->SetText("LabelDamage", formatText("%d%%", percent));

    auto* report = item->Find<D_Canvas>("ReportCanvas");
    report->setTag(mail.id);
    report->SetText("Label", TextReport);
    onClick(report, &EmailFrame::_reportBtnClick);
    auto* center = item->Find<D_Canvas>("CenterCanvas");
    center->setTag(mail.id);
    onClick(center, &EmailFrame::_itemClick);
    auto* name = center->Find<D_Label>("TopCanvas.NameLabel");
    name->SetText(text(mail.name));
    item->SetText("LabelTime",
                  formatText(GetTextInfo(Texts::Ago), FormateTimeTrim(std::max<int64_t>(mail.age, 1), 1)));

    constexpr uint16_t replays = 4;
    D_Control* play = item->Find("ImgPlay");
    play->setTag(mail.id);
    play->setVisible(GetMainPlayer()->GetRoleInfo().flags & replays);
    onClick(play, &EmailFrame::_replayBtnClick);

    const bool friendly = mail.kind == MSG_RESP_EMAILINFO_TEMP::Friendly;
    auto* friendlyLabel = center->Find<D_Label>("TopCanvas.Label");
    friendlyLabel->setVisible(friendly);
    friendlyLabel->SetTextId(TextFriendly);
    placeBehind(name, friendlyLabel, 10);
    const auto showLoss = [&](const char* canvas, int resource, int32_t amount) {
        auto* loss = item->Find<D_Canvas>(canvas);
        loss->setVisible(!friendly);
        loss->Find("ImagePro")->setTag(resource);
        onClick(loss->Find("ImagePro"), &EmailFrame::_IconClick, Silent);
        loss->SetText("LabelNum", amount < 1 ? "0" : formatText("-%d", amount));
    };
    showLoss("MoneyCanvas", 1, mail.money);
    showLoss("CrystalCanvas", 2, mail.crystal);
}

void EmailFrame::sayResult(D_Label* label, const MSG_RESP_EMAILINFO_TEMP& mail) {
    const bool held = !(Player::GetWinFlag(mail.result) >> 8);
    label->SetTextId(held ? Texts::TownHeld : Texts::TownLost);
    label->SetColor(held ? Held : Lost);
}

void EmailFrame::askForReport(int32_t letter) {
    m_asked = letter;
    RequestReadEmail(letter);
}

void EmailFrame::_reportBtnClick(D_Control* button) { askForReport(button->getTag()); }

void EmailFrame::_replayBtnClick(D_Control* button) {
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->battle(button->getTag());
    if (!IsShow() || !mail) return;
    m_replay = mail->id;
    Close(false);
    InterludeFrame::Instance()->PlayStart(InterludeSeconds, this);
    VideoFileManager::Instance()->RequestDownload(mail->video, VideoOfMail);
}

void EmailFrame::ReplayBack(int result) {
    if (result == 0) return askForReport(m_replay);
    InterludeFrame::Instance()->PlayEnd();
    ShowFrame();
    say(Texts::NoReplay);
}

// --- The menu of a report

void EmailFrame::hideMenu() {
    m_menu.hide();
    m_letter = 0;
}

void EmailFrame::_listClick(D_Control*) { hideMenu(); }

void EmailFrame::_itemClick(D_Control* row) {
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->battle(row->getTag());
    if (!mail) return;
    if (m_menu.isShown()) return hideMenu();
    m_letter = mail->id;
    m_menu.canvas()->SetText("CanvasAttack.Label", mail->kind == MSG_RESP_EMAILINFO_TEMP::Friendly
                                                       ? TextFriendlyAttack
                                                       : Texts::Attack);
    m_menu.showBelow(static_cast<D_Canvas*>(row)->Find("TopCanvas"));
}

void EmailFrame::_menuClick(D_Control* entry) {
    if (entry->GetName() == "CanvasAttack")
        return ReviveHeroFrame::Instance()->CheckRevive(this, [this](bool revive) { _attackRevive(revive); });
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->battle(m_letter);
    if (!mail) return;
    const int64_t user = mail->userId;
    m_menu.hide();  // the box comes back as it was left
    Close(false);
    GetMainPlayer()->VisitPlayer(user, EntranceMail);
}

void EmailFrame::_attackRevive(bool revive) {
    Player* player = GetMainPlayer();
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->battle(m_letter);
    if (!mail) return;
    if (!revive && !player->CheckBattle()) return say(Texts::NoFighters);
    m_menu.hide();
    if (mail->kind == MSG_RESP_EMAILINFO_TEMP::Friendly) {
        if (!playerFriends->GetFriendChatUserInfo(mail->userId)) return say(TextNoFriend);
        return playerFriends->PlayerFriend(mail->userId, EntranceMail, revive);
    }
    if (player->GetProtectEndTime())
        AlertFrame::Instance()->Show(AlertEndsProtection, {1, mail->userId, EntranceMail, revive}, this);
    else
        player->AttackPlayer(mail->userId, EntranceMail, revive);
}

// --- Races that friends of the partner's network give

void EmailFrame::_reflashSocialNum() {
    const auto& friends = *racingFriends;
    setText("SocialCanvs.CanvasMain.SocialInfoCanvs.AcceptCanvs.NumLabel",
            formatText("%d/%d", friends.accepted, RacingFriends::MostAccepted));
    show("CanvasTab_2.NumCanvas", !friends.offers.empty());
    setText("CanvasTab_2.NumCanvas.NumLabel", std::to_string(friends.offers.size()));
}

void EmailFrame::rebuildSocial() {
    m_social->Build(int(racingFriends->offers.size()));
    auto offer = racingFriends->offers.begin();
    for (int i = 0; i < m_social->Count(); ++i, ++offer) {
        auto* item = m_social->Data(i)->Find<D_Canvas>("ItemCanvas");
        item->SetText("ContentLabel", TextGivesRace);
        item->SetText("AcceptCanvs.Label", TextAccept);
        item->Enable("AcceptCanvs", racingFriends->accepted < RacingFriends::MostAccepted);
        onTap(item->Find("AcceptCanvs"), this, [this, id = offer->first] { _socialClick(id); });
        fillFriend(item, offer->first);
    }
    _reflashSocialNum();
}

void EmailFrame::fillFriend(D_Canvas* item, int64_t friendId) {
    const auto* person = racingFriends->GetVelmoraFriendInfo(friendId);
    const std::string face = RacingFriends::faceOf(friendId);
    item->SetText("NameLabel", person ? text(person->name) : "");
    item->SetPicture("FaceCanvs.FaceImg", face.empty() ? "ui/res/velmora/face.png" : face);
    item->SetPicture("FaceCanvs.FaceTypeImg", partnerApp() == PartnerApp::Messenger
                                                  ? "ui/res/velmora/kx1.png"
                                                  : "ui/res/velmora/zq1.png");
}

void EmailFrame::ReflashVelmoraFriendInfo(int64_t friendId) {
    if (!IsShow()) return;
    auto offer = racingFriends->offers.begin();
    for (int i = 0; i < m_social->Count() && offer != racingFriends->offers.end(); ++i, ++offer)
        if (offer->first == friendId) fillFriend(m_social->Data(i)->Find<D_Canvas>("ItemCanvas"), friendId);
}

void EmailFrame::_socialClick(int64_t friendId) {
    if (GetMainPlayer()->racingNum > RacingFriends::MostHeld) return say(TextEnoughRaces);
    const auto* person = racingFriends->GetVelmoraFriendInfo(friendId);
    if (!person) return;
    racingFriends->DoRequestAcceptRacingNum(friendId, person->value);
    rebuildSocial();
}

// --- Parcels

void EmailFrame::prepareGoods() {
    m_goodsLoaded = true;
    if (playerMail->goodsCount() > 0) RequestGoodsEmailInfo();
}

void EmailFrame::ReflashGoodsEmailCount() {
    if (!layout()) return;
    const int count = playerMail->goodsCount();
    setText("CanvasTab_3.Label_1", formatText("%d/%d", count, Mail::MostGoods));
    show("GoodsCanvas.CanvasMain.TipLabel", count < 1);
    show("GoodsCanvas.CanvasMain.GetGoodsAllCanvs", count > 0);
}

void EmailFrame::ReflashGoodsItems() {
    if (!layout()) return;
    m_goods->RemoveAll();
    for (const auto& [id, mail] : playerMail->goods()) _appendGoodsItem(mail);
    ReflashGoodsEmailCount();
}

void EmailFrame::RemoveGoodsItem(int32_t mail) {
    if (!layout()) return;
    for (int i = 0; i < m_goods->Count(); ++i) {
        if (m_goods->Data(i)->getTag() != mail) continue;
        m_goods->Remove(i);
        break;
    }
    ReflashGoodsEmailCount();
}

void EmailFrame::_appendGoodsItem(const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    const ::Goods content = contentOf(mail);
    D_Canvas* row = content.type ? m_goods->Append() : nullptr;
    if (!row) return;
    row->setTag(mail.id);
    auto* item = row->Find<D_Canvas>("ItemCanvas");
    auto* take = item->Find<D_Canvas>("RewardCanvs");
    take->setTag(mail.id);
    take->SetText("Label", Texts::Take);
    onClick(take, &EmailFrame::_goodsItemClick);
    item->SetText("LabelComment", commentOf(mail));
    item->SetText("TimeLabel",
                  formatText(GetTextInfo(TextKeptUntil), dateText(time_t(mail.time) + GoodsKept)));
    showReward(item->Find<D_Canvas>("Reward"), content, this);
}

void EmailFrame::_goodsItemClick(D_Control* button) { RequestEmailGoods(button->getTag()); }

void EmailFrame::_GetGoodsAllCanvsClick(D_Control*) { RequestAuto_EmailGoods(); }
