#include "Classes/UI/Mail/EmailFrame.h"

#include <ctime>

#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/MailMessages.h"
#include "Classes/Platform/AudioManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/NotBuilt.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int ClickSound = 158, EndsProtection = 3, EntranceMail = 1;
constexpr int Day = 86'400, GoodsKept = 7 * Day;
constexpr int InterludeSeconds = 6;  // until the player may turn back
constexpr Color3 Chosen{255, 255, 255}, NotChosen{205, 205, 205};
constexpr Color3 Lost{250, 93, 38}, Held{143, 255, 53};

enum : uint32_t {
    TextVisit = 1206,
    TextAttack = 1207,
    TextNoFighters = 1509,
    TextReport = 1512,
    TextAgo = 1513,  // a time
    TextTake = 34049,
    TextHeld = 34104,
    TextLost = 34105,
    TextNoReplay = 34132,
    TextParcels = 34240,
    TextKeptUntil = 34242,
    TextNoParcels = 34746,
    TextTakeAllHint = 34914,
    TextTakeAll = 34916,
    TextFriendly = 36532,
    TextFriendlyAttack = 36533,
    TextNoFriend = 36534,
    TextSocial = 37074,
};

void click() { AudioManager::Instance()->PlayEffect(ClickSound); }

// The first positive amount of a parcel of resources stands for all of it.
void fillResources(D_Canvas* item, const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    constexpr const char* icons[] = {"icon/shop/4_2_2.png", "icon/shop/4_1_2.png",
                                     "ui/res/main/main_honor.png", "ui/res/hero_clip.png",
                                     "icon/shop/4_3_2.png"};
    const auto* first =
        std::find_if(std::begin(mail.values), std::end(mail.values), [](int v) { return v > 0; });
    const bool any = first != std::end(mail.values);
    if (any) item->Find<D_Image>("ProduceCanvs.ProduceImg")->SetImage(icons[first - mail.values]);
    item->Find<D_Label>("LabelNum")->SetText(std::to_string(any ? *first : 0));
}

void fillItem(D_Canvas* item, const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    constexpr int inscriptions = 3, runes = 5;
    const T_ItemInfo* row = StaticDB::Instance()->GetItemDBInfo(mail.goods());
    auto* icon = item->Find<D_Image>("ProduceCanvs.ProduceImg");
    icon->setVisible(row);
    item->Find<D_Label>("LabelNum")->SetText(row ? formatText("x%d", mail.count()) : "");
    if (!row) return;
    icon->SetImage(row->IconPath);
    const T_EquipmentLvlInfo* gear = row->GroupType == inscriptions || row->GroupType == runes
                                         ? StaticDB::Instance()->GetConsumeItemInfo(row->Id)
                                         : nullptr;
    if (!gear) return;
    const bool isRune = row->GroupType == runes;
    item->Find("ProduceCanvs.LvlImg")->setVisible(true);
    item->Find("ProduceCanvs.LvlLabel")->setVisible(true);
    item->Find<D_Label>("ProduceCanvs.LvlLabel")->SetText(std::to_string(gear->Lvl));
    item->Find("ProduceCanvs.RunesBkg")->setVisible(isRune);
    auto* position = item->Find<D_Image>("ProduceCanvs.PosImg");
    position->setVisible(!isRune);
    if (!isRune) position->SetImage(formatText("ui/res/hero/posy_pos_%d.png", gear->Position));
}

void fillHero(D_Canvas* item, const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    const bool chips = mail.kind == MSG_RESP_GOODSEMAILINFO_TEMP::HeroChips;
    const T_HeroInfo* hero = StaticDB::Instance()->GetHeroInfo(mail.goods());
    item->Find<D_Label>("LabelNum")->SetText(chips ? std::to_string(mail.count()) : "Lv1");
    item->Find("HeroCanvas.IconChip")->setVisible(chips);
    auto* portrait = item->Find<D_Image>("HeroCanvas.ImgHero");
    portrait->setVisible(hero);
    if (!hero) return;
    SetHeroBkg(item->Find<D_Image>("HeroCanvas.ImgBkg"), hero);
    portrait->SetImage(hero->Icon_s);
}

void fillPet(D_Canvas* item, const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    constexpr int strong = 2;
    item->Find<D_Label>("LabelNum")->SetText("");
    item->Find<D_Label>("PetCanvas.Num")->SetText(std::to_string(mail.count()));
    const T_HeroInfo* pet = StaticDB::Instance()->GetHeroInfo(mail.goods());
    item->Find("PetCanvas.Img")->setVisible(pet);
    if (!pet) return;
    item->Find<D_Image>("PetCanvas.Img")->SetImage(pet->Icon_s);
    item->Find<D_Image>("PetCanvas.Bg")
        ->SetImage(pet->Quality == strong ? "ui/res/Pet/add_item_ico_2.png"
                                          : "ui/res/Pet/add_item_ico_1.png");
}

std::string commentOf(const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    constexpr uint32_t reasons[] = {34258, 34561, 40020};
    const auto code = uint8_t(mail.comment[0]);
    if (mail.kind == MSG_RESP_GOODSEMAILINFO_TEMP::Item && code >= 1 && code <= std::size(reasons))
        return GetTextInfo(reasons[code - 1]);
    return text(mail.comment);
}

std::string dateOf(time_t time) {
    tm local{};
    localtime_r(&time, &local);
    return GetTextInfo(TextKeptUntil) + formatText(" %d-%d-%d %02d:%02d", local.tm_year + 1900,
                                                   local.tm_mon + 1, local.tm_mday, local.tm_hour,
                                                   local.tm_min);
}

}  // namespace

// --- The box

void EmailFrame::_initUI() {
    FormBase::_initUI();
    constexpr const char* tabs[] = {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"};
    constexpr const char* pages[] = {"EMailCanvss", "SocialCanvs", "GoodsCanvas"};
    for (int i = 0; i < TabCount; ++i) {
        find(m_tabs[i], tabs[i]);
        find(m_pages[i], pages[i]);
        m_tabs[i]->setTag(i);
        onClick(m_tabs[i], &EmailFrame::_tabClick);
    }
    find(m_battles, "EMailCanvss.CanvasMain.BattleListBox");
    find(m_menu, "EMailCanvss.CanvasMenu");
    find(m_goods, "GoodsCanvas.CanvasMain.GoodsListBox");
    onClick(m_battles, &EmailFrame::_listClick);
    onClick("EMailCanvss.CanvasMenu.CanvasVisit", &EmailFrame::_menuClick);
    onClick("EMailCanvss.CanvasMenu.CanvasAttack", &EmailFrame::_menuClick);
    onClick("GoodsCanvas.CanvasMain.GetGoodsAllCanvs.GetGoodsAllBtn", &EmailFrame::_GetGoodsAllCanvsClick);
    // The tabs stand in the place of the title.
    for (const char* title : {"TitleBkgCanvs", "TitleLabel"})
        if (D_Control* control = optional(title)) control->setVisible(false);
    if (!IsVelmoraVersion()) {
        m_tabs[Social]->setVisible(false);
        m_tabs[Goods]->setPosition(m_tabs[Social]->getPositionX(), m_tabs[Goods]->getPositionY());
    }
    select(Battles);
    hideMenu();
}

void EmailFrame::_setText() {
    FormBase::_setText();
    const std::pair<const char*, uint32_t> texts[] = {
        {"TitleLabel", TextReport},
        {"CanvasTab_1.Label", TextReport},
        {"CanvasTab_2.Label", TextSocial},
        {"CanvasTab_3.Label", TextParcels},
        {"EMailCanvss.CanvasMenu.CanvasVisit.Label", TextVisit},
        {"GoodsCanvas.CanvasMain.TipLabel", TextNoParcels},
        {"GoodsCanvas.CanvasMain.GetGoodsAllCanvs.GetAllTipLabel", TextTakeAllHint},
        {"GoodsCanvas.CanvasMain.GetGoodsAllCanvs.GetGoodsAllBtn.Label", TextTakeAll}};
    for (auto [path, id] : texts) {
        D_Label* label = nullptr;
        find(label, path);
        label->SetTextId(id);
    }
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
    m_daily = float(Day - player->GetServerTime() % Day);
    Update(0);
    if (m_goodsLoaded) return;
    select(Battles);
    prepareGoods();
}

void EmailFrame::ResetAll() {
    if (!std::exchange(m_goodsLoaded, false)) return;
    m_battles->RemoveAll();
    m_goods->RemoveAll();
}

void EmailFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (m_daily < seconds) m_daily += Day;
    m_daily -= seconds;
    if (auto* label = optional<D_Label>("SocialCanvs.CanvasMain.SocialInfoCanvs.TimeCanvs.NumLabel"))
        label->SetText(FormateDateTime(int64_t(m_daily)));
}

void EmailFrame::_closeClickEvt(D_Control* control) {
    if (!IsShow()) return;
    FormBase::_closeClickEvt(control);
    GameFrame::Instance()->RefreshTipBtn(false);
}

void EmailFrame::_tabClick(D_Control* tab) {
    click();
    select(tab->getTag());
    if (tab->getTag() == Social) NOT_BUILT("EmailFrame::ReflashVelmoraFriendInfo");
    if (tab->getTag() != Goods) return;
    ReflashGoodsEmailCount();
    if (!m_goodsLoaded) prepareGoods();
}

void EmailFrame::select(int tab) {
    for (int i = 0; i < TabCount; ++i) {
        showTab(i, i == tab);
        m_pages[i]->setVisible(i == tab);
    }
}

void EmailFrame::showTab(int tab, bool selected) {
    D_Canvas* canvas = m_tabs[tab];
    canvas->Find("ImgSelected")->setVisible(selected);
    canvas->Find("Img")->setVisible(!selected);
    const auto place = [&](D_Label* label, float fromTop) {
        label->SetColor(selected ? Chosen : NotChosen);
        label->setPosition(label->getPositionX(), canvas->getContentSize().height - uiScaled(fromTop));
    };
    auto* count = dynamic_cast<D_Label*>(canvas->GetControl("Label_1"));
    if (count) place(count, 90);
    place(canvas->Find<D_Label>("Label"), count ? 58 : selected ? 90 : 70);
}

// --- Reports

void EmailFrame::AppendItem(const MSG_RESP_EMAILINFO_TEMP& mail) {
    if (!layout()) return;
    D_Canvas* row = m_battles->Append(true);
    if (!row) return;
    row->setTag(mail.id);
    auto* item = row->Find<D_Canvas>("ItemCanvas");
    const uint16_t flag = Player::GetWinFlag(mail.result);
    const int stars = flag >> 8, percent = flag & 0xFF;
    for (const char* half : {"BkgCanvs.BkgImg_L", "BkgCanvs.BkgImg_R"})
        item->Find<D_Image>(half)->SetImage(stars ? "ui/res/report/email_bk_lose.png"
                                                  : "ui/res/report/email_bk_win.png");
    auto* defence = item->Find<D_Label>("DefenseCanvas.Label");
    defence->SetTextId(stars ? TextLost : TextHeld);
    defence->SetColor(stars ? Lost : Held);
    for (int i = 1; i <= 3; ++i)
        item->Find<D_Image>(formatText("StarCanvas.ImgStar_%d", i))->setOpacity(stars < i ? 100 : 255);
    item->Find<D_Label>("LabelDamage")->SetText(formatText("%d%%", percent));

    auto* report = item->Find<D_Canvas>("ReportCanvas");
    report->setTag(mail.id);
    report->Find<D_Label>("Label")->SetTextId(TextReport);
    onClick(report, &EmailFrame::_reportBtnClick);
    auto* center = item->Find<D_Canvas>("CenterCanvas");
    center->setTag(mail.id);
    onClick(center, &EmailFrame::_itemClick);
    auto* name = center->Find<D_Label>("TopCanvas.NameLabel");
    name->SetText(text(mail.name));
    item->Find<D_Label>("LabelTime")
        ->SetText(formatText(GetTextInfo(TextAgo), FormateTimeTrim(std::max<int64_t>(mail.age, 1), 1)));

    constexpr uint16_t replays = 4;
    D_Control* play = item->Find("ImgPlay");
    play->setTag(mail.id);
    play->setVisible(GetMainPlayer()->GetRoleInfo().flags & replays);
    onClick(play, &EmailFrame::_replayBtnClick);

    const bool friendly = mail.kind == MSG_RESP_EMAILINFO_TEMP::Friendly;
    auto* friendlyLabel = center->Find<D_Label>("TopCanvas.Label");
    friendlyLabel->setVisible(friendly);
    friendlyLabel->SetTextId(TextFriendly);
    friendlyLabel->setPosition(name->getPositionX() + name->getFontContentSize().width + uiScaled(10),
                               friendlyLabel->getPositionY());
    const auto showLoss = [&](const char* canvas, int resource, int32_t amount) {
        auto* loss = item->Find<D_Canvas>(canvas);
        loss->setVisible(!friendly);
        loss->Find("ImagePro")->setTag(resource);
        onClick(loss->Find("ImagePro"), &EmailFrame::_IconClick);
        loss->Find<D_Label>("LabelNum")->SetText(amount < 1 ? "0" : formatText("-%d", amount));
    };
    showLoss("MoneyCanvas", 1, mail.money);
    showLoss("CrystalCanvas", 2, mail.crystal);
}

void EmailFrame::_reportBtnClick(D_Control* button) {
    if (!m_battles->IsClicked()) return;
    click();
    RequestReadEmail(button->getTag());
}

void EmailFrame::_replayBtnClick(D_Control* button) {
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->battle(button->getTag());
    if (!IsShow() || !m_battles->IsClicked() || !mail) return;
    click();
    m_replay = mail->id;
    Close(false);
    InterludeFrame::Instance()->PlayStart(InterludeSeconds, this);
    VideoFileManager::Instance()->RequestDownload(mail->video, VideoOfMail);
}

void EmailFrame::ReplayBack(int result) {
    if (result == 0) return RequestReadEmail(m_replay);
    InterludeFrame::Instance()->PlayEnd();
    ShowFrame();
    MsgInfoFrame::Instance()->ShowMsgWithTextID(TextNoReplay);
}

// --- The menu of a report

void EmailFrame::hideMenu() {
    m_menu->setVisible(false);
    m_user = Nobody;
}

void EmailFrame::_listClick(D_Control*) { hideMenu(); }

void EmailFrame::_itemClick(D_Control* row) {
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->battle(row->getTag());
    if (!m_battles->IsClicked() || !mail) return;
    click();
    m_user = mail->userId;
    m_menu->setTag(mail->id);
    if (m_menu->isVisible()) return m_menu->setVisible(false);
    m_menu->Find<D_Label>("CanvasAttack.Label")
        ->SetTextId(mail->kind == MSG_RESP_EMAILINFO_TEMP::Friendly ? TextFriendlyAttack : TextAttack);
    // Below the name; above the lower edge of the box for the last ones.
    D_Control* top = static_cast<D_Canvas*>(row)->Find("TopCanvas");
    const Size size = m_menu->getContentSize();
    const Point below = m_menu->GetCanvas()->toLocal(top->toWorld({top->getContentSize().width / 2, 0}));
    m_menu->setPosition(below.x - size.width / 2, std::max(below.y - size.height, 0.f));
    m_menu->setVisible(true);
    playBounce(m_menu);
}

void EmailFrame::_menuClick(D_Control* entry) {
    click();
    if (entry->GetName() == "CanvasAttack")
        return ReviveHeroFrame::Instance()->CheckRevive(this, [this](bool revive) { _attackRevive(revive); });
    const int64_t user = m_user;
    Close(false);
    GetMainPlayer()->VisitPlayer(user, EntranceMail);
}

void EmailFrame::_attackRevive(bool revive) {
    Player* player = GetMainPlayer();
    const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->battle(m_menu->getTag());
    if (!mail) return;
    if (!revive && !player->CheckBattle()) return MsgInfoFrame::Instance()->ShowMsgWithTextID(TextNoFighters);
    if (mail->kind == MSG_RESP_EMAILINFO_TEMP::Friendly) {
        if (!playerContacts->isFriend(mail->userId))
            return MsgInfoFrame::Instance()->ShowMsgWithTextID(TextNoFriend);
        return playerContacts->PlayerFriend(mail->userId, EntranceMail, revive);
    }
    if (player->GetProtectEndTime())
        AlertFrame::Instance()->Show(EndsProtection, {1, int(mail->userId), EntranceMail, revive}, this);
    else
        player->AttackPlayer(mail->userId, EntranceMail, revive);
}

// --- Parcels

void EmailFrame::prepareGoods() {
    m_goodsLoaded = true;
    if (playerMail->goodsCount() > 0) RequestGoodsEmailInfo();
}

void EmailFrame::ReflashGoodsEmailCount() {
    if (!layout()) return;
    const int count = playerMail->goodsCount();
    m_tabs[Goods]->Find<D_Label>("Label_1")->SetText(formatText("%d/%d", count, Mail::MostGoods));
    m_pages[Goods]->Find("CanvasMain.TipLabel")->setVisible(count < 1);
    m_pages[Goods]->Find("CanvasMain.GetGoodsAllCanvs")->setVisible(count > 0);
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
    using Goods = MSG_RESP_GOODSEMAILINFO_TEMP;
    static const std::map<uint8_t, void (*)(D_Canvas*, const Goods&)> fillers = {
        {Goods::Resources, fillResources},
        {Goods::HeroItself, fillHero},
        {Goods::Item, fillItem},
        {Goods::HeroChips, fillHero},
        {Goods::Pet, fillPet}};
    const auto fill = fillers.find(mail.kind);
    D_Canvas* row = fill == fillers.end() ? nullptr : m_goods->Append(true);
    if (!row) return;
    row->setTag(mail.id);
    auto* item = row->Find<D_Canvas>("ItemCanvas");
    auto* take = item->Find<D_Canvas>("RewardCanvs");
    take->setTag(mail.id);
    take->Find<D_Label>("Label")->SetTextId(TextTake);
    onClick(take, &EmailFrame::_goodsItemClick);
    for (const char* mark : {"RunesBkg", "LvlImg", "PosImg", "LvlLabel"})
        item->Find<D_Canvas>("ProduceCanvs")->Find(mark)->setVisible(false);
    item->Find("ProduceCanvs")->setVisible(mail.kind == Goods::Resources || mail.kind == Goods::Item);
    item->Find("HeroCanvas")->setVisible(mail.kind == Goods::HeroItself || mail.kind == Goods::HeroChips);
    item->Find("PetCanvas")->setVisible(mail.kind == Goods::Pet);
    item->Find<D_Label>("LabelComment")->SetText(commentOf(mail));
    item->Find<D_Label>("TimeLabel")->SetText(dateOf(time_t(mail.time) + GoodsKept));
    fill->second(item, mail);
}

void EmailFrame::_goodsItemClick(D_Control* button) {
    if (!m_goods->IsClicked()) return;
    click();
    RequestEmailGoods(button->getTag());
}

void EmailFrame::_GetGoodsAllCanvsClick(D_Control*) {
    click();
    RequestAuto_EmailGoods();
}
