/*
 * Runs a window with two pages: a list with the player's running buffs and those he can buy, and
 * the details of the buff in `m_chosen`. Refresh(), a finished upgrade and the taps that change
 * the page go through turnTo(), which reads the data anew. Once a second Update() compares the
 * player's buffs with `m_bought` and, if they are the same, rewrites just the times. buy(),
 * cancel() and upgrade() send no request themselves: they open a dialog and hand it the buff's id.
 */
#include "Classes/UI/GuildDomain/ConsortiaResearchFrame.h"

#include <map>

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextLocked = 34016,
    TextEmpty = 34069,
    TextOwnTooPoor = 34274,
    TextMoreResources = 36116,
    TextLessHurt = 36117,
    TextTooLow = 36121,
    TextRunsAlready = 36143,
    TextUpgrade = 60021,
    TextTitle = 115021,
    TextTwoRun = 115052
};
constexpr engine::Color3 Locked{166, 166, 166};

int32_t ownPledges() { return GetMainPlayer()->GetConsortiaWealth(); }

// Whether the guild's Tinker Room is too low for this level of a buff.
bool isLocked(const T_BuffInfo& buff) {
    // Level 0 locks every buff, even one whose `FrontID` is 0. Otherwise reaching the level is
    // enough: with a `FrontID` of 3, laboratory level 2 locks the buff and level 3 doesn't.
    const int level = GetConsortiaPlayer()->laboratoryLevel();
    return level < 1 || level < buff.FrontID;
}
// Returns the text that says which level of the Tinker Room the buff needs.
std::string neededLevel(const T_BuffInfo& buff) { return formatText(GetTextInfo(TextLocked), buff.FrontID); }
// Whether there is a next level, and the player may let the guild pay for it. That level may still be locked.
bool canUpgrade(const T_BuffInfo& buff) {
    // showUpgrade() relies on the middle test: when this returns true, a next level exists, and
    // its pointer is read there without another check.
    return !isLocked(buff) && guildTables().GetBuffInfoNextLvl(buff.ID) &&
           Guild::HaveConsortiaAuthority(ConsortiaOpt::RaiseBuffs);
}

// Copies just the ids, in the order of the player's domain. Update() compares this list with
// `m_bought`, so the seconds, which keep changing, must stay out of it.
std::vector<int32_t> boughtBuffs() {
    std::vector<int32_t> bought;
    for (auto [id, seconds] : playerDomain->buffs()) bought.push_back(id);
    return bought;
}

// Returns one buff of each group: the level that the guild has reached, or else the group's first level.
std::vector<const T_BuffInfo*> reachedBuffs() {
    std::map<int, const T_BuffInfo*> groups;
    constexpr int highestId = UINT8_MAX;
    for (int id = 1; id <= highestId; ++id)
        if (const T_BuffInfo* buff = guildTables().GetBuffInfo(id)) groups.try_emplace(buff->GroupID, buff);
    // This pass must come second: try_emplace() above kept the lowest id of a group, and the
    // assignment here replaces it with the level from the record. If ids 4, 5 and 6 form a group
    // and the record holds 5, the group first gets 4 and then 5.
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    for (uint8_t id : Message::entries(guild.buffs, guild.buffCount))
        if (const T_BuffInfo* buff = guildTables().GetBuffInfo(id)) groups[buff->GroupID] = buff;
    std::vector<const T_BuffInfo*> all;
    for (auto [group, buff] : groups) all.push_back(buff);
    return all;
}

}  // namespace

void ConsortiaResearchFrame::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", [this] { turnTo(PageMain); });
    get("CanvasMain.SelfWealthCanvs.Image")->setTag(Resource::OwnPledges);
    onClick("CanvasMain.SelfWealthCanvs.Image", &ConsortiaResearchFrame::_IconClick, Silent);
    onClick("CanvasBuffInfo.UpgradeCanvs", [this] { upgrade(); });
}

void ConsortiaResearchFrame::_setText() {
    FormBase::_setText();
    setText("CanvasBuffInfo.UpgradeBtnTip", TextUpgrade);
    setText("CanvasBuffInfo.LevelLabel", Texts::Level);
}

void ConsortiaResearchFrame::_initData() {
    FormBase::_initData();
    turnTo(PageMain);
    StepManager::Instance()->CheckGuideByFormShow(Guide::ConsortiaBuff);
}

void ConsortiaResearchFrame::Refresh() {
    if (IsShow()) turnTo(m_page);
}

// A level has an id of its own, so `m_chosen` has to move to the new one; otherwise the details
// would go on showing the old level and its price. An id that isn't in the table leaves the choice
// as it was.
void ConsortiaResearchFrame::RespDomainBuffUpgrade(int32_t buff) {
    if (!IsShow()) return;
    if (guildTables().GetBuffInfo(buff)) m_chosen = buff;
    turnTo(m_page);
}

// The details show no times, so they need no update. On the list, the rows are rebuilt just when
// the ids or their order have changed; otherwise new times are enough.
void ConsortiaResearchFrame::Update() {
    if (!IsShow() || m_page != PageMain) return;
    if (boughtBuffs() == m_bought)
        showTimes();
    else
        showBought();
}

void ConsortiaResearchFrame::turnTo(E_ConsortiaResearchFrameTab page) {
    const T_BuffInfo* buff = guildTables().GetBuffInfo(m_chosen);
    // Leaves before `m_page` or a canvas changes, so without a valid buff the page that was open
    // stays open.
    if (page == PageInfo && !buff) return;
    m_page = page;
    show("CanvasMain", page == PageMain);
    show("CanvasBuffInfo", page == PageInfo);
    show("BackImg", page == PageInfo);
    if (page == PageInfo) return showBuff(*buff);
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.SelfWealthCanvs.Label", std::to_string(ownPledges()));
    showBought();
    showAll();
}

// --- The list of buffs

void ConsortiaResearchFrame::showBought() {
    // Must be stored before the rows are drawn: showTimes() and the next Update() take `m_bought`
    // as what the rows show.
    m_bought = boughtBuffs();
    auto* list = get<D_ListBox>("CanvasMain.ListBoxMagic");
    list->Build(int(GuildDomain::MostBuffs));
    for (size_t i = 0; i < GuildDomain::MostBuffs; ++i) {
        auto* item = list->Data(int(i))->Find<D_Canvas>("CanvasItem");
        // 0 stands for a free place. A bought buff that the table doesn't know is drawn as free
        // too, because the rest of the loop tests the pointer.
        const int32_t id = i < m_bought.size() ? m_bought[i] : 0;
        const T_BuffInfo* buff = guildTables().GetBuffInfo(id);
        item->Show("IconImg", buff);
        item->Show("ImgCancel", buff);
        item->Show("LabelEmpty", !buff);
        item->SetText("LabelEmpty", TextEmpty);
        auto* cancelButton = item->Find("ImgCancel");
        // Comes before the check for a free place, so that a button left over from an earlier buff
        // can't cancel it any more, and a row drawn twice doesn't get two handlers.
        cancelButton->RemoveAllEvent();
        if (!buff) continue;
        item->SetPicture("IconImg", buff->ImageIcon);
        onTap(cancelButton, this, [this, id] { cancel(id); });
    }
    showTimes();
}

void ConsortiaResearchFrame::showTimes() {
    constexpr int units = 3;  // such as hours, minutes and seconds
    auto* list = get<D_ListBox>("CanvasMain.ListBoxMagic");
    for (int i = 0; i < list->Count(); ++i) {
        // Rows past the end of `m_bought`, and buffs for which no time is known, get an empty
        // text, which also wipes an old time.
        const auto left = size_t(i) < m_bought.size()
                              ? playerDomain->GetDomainBuffSurplusTime(m_bought[size_t(i)])
                              : std::nullopt;
        list->Data(i)->SetText("CanvasItem.LabelTime", left ? FormateTimeTrim(int64_t(*left), units) : "");
    }
}

void ConsortiaResearchFrame::showAll() {
    auto* list = get<D_ListBox>("CanvasMain.ListBoxMagicInfo");
    const std::vector<const T_BuffInfo*> buffs = reachedBuffs();
    // If the list has as many rows as before, it stays where the player has scrolled it.
    const bool staysInPlace = list->Count() == int(buffs.size());
    list->Build(int(buffs.size()), staysInPlace, list->GetViewOffset());
    for (size_t i = 0; i < buffs.size(); ++i)
        fill(list->Data(int(i))->Find<D_Canvas>("CanvasItem"), *buffs[i]);
}

void ConsortiaResearchFrame::fill(D_Canvas* item, const T_BuffInfo& buff) {
    const bool locked = isLocked(buff);
    item->SetPicture("IconImg", buff.ImageIcon);
    // The picture for upgrading depends on the same test as the button on the details page, so
    // both appear for the same buffs.
    item->SetPicture("InfoImg", canUpgrade(buff) ? "ui/res/main/upgrade.png" : "ui/res/main/info.png");
    item->SetText("NameLabel", uint32_t(buff.NameID));
    item->Show("LabelLockTip", locked);
    item->SetText("LabelLockTip", neededLevel(buff));
    item->Show("LockImg", locked);
    item->Show("InfoCanvas", !locked);
    item->SetText("InfoCanvas.LevelLabel", Texts::Level);
    item->SetText("InfoCanvas.LevelNumLabel", std::to_string(buff.Level));
    item->SetText("InfoCanvas.PayNumLabel", std::to_string(buff.CostMoney));
    const bool enough = ownPledges() >= buff.CostMoney;
    item->Find<D_Label>("InfoCanvas.PayNumLabel")->SetColor(enoughColor(enough));
    item->Find("InfoCanvas.Price.Bkg")->SetGray(!enough);  // a tap still tells why the player can't buy it
    for (const char* part : {"IconImg", "InfoImg", "BkgImg"}) item->Find<D_Image>(part)->SetGray(locked);
    item->RemoveAllEvent();
    onTap(item, this, [this, id = buff.ID] { buy(id); });
    auto* info = item->Find("InfoImg");
    info->RemoveAllEvent();
    onTap(info, this, [this, id = buff.ID] {
        m_chosen = id;
        turnTo(PageInfo);
    });
}

// --- One buff

void ConsortiaResearchFrame::showBuff(const T_BuffInfo& buff) {
    const T_BuffInfo* next = guildTables().GetBuffInfoNextLvl(buff.ID);
    const std::string name = GetTextInfo(uint32_t(buff.NameID));
    SetTitle(next ? nameAndLevels(name, buff.Level, next->Level) : nameAndLevel(name, buff.Level));
    setPicture("CanvasBuffInfo.IconImg", buff.ImageIcon);
    setText("CanvasBuffInfo.LabelName", name);
    setText("CanvasBuffInfo.LevelNumLabel", std::to_string(buff.Level));
    setText("CanvasBuffInfo.ContentLabel", uint32_t(buff.TextId));

    // A buff either protects the player's units or brings him more loot.
    const bool protects = buff.LowerHurt > 0;
    const auto column = protects ? &T_BuffInfo::LowerHurt : &T_BuffInfo::ResourcesAddition;
    const int percent = buff.*column;
    std::string caption, value;
    // The increase is the difference, not the next level's value: 10 now and 15 next give "10% +
    // 5%". With 0 both texts stay empty, which clears what another buff left there.
    if (percent > 0) {
        caption = GetTextInfo(protects ? TextLessHurt : TextMoreResources);
        value = formatText("%d%%", percent);
        if (next) value += formatText(" + %d%%", next->*column - percent);
    }
    setText("CanvasBuffInfo.ItemTypeLabel", caption);
    setText("CanvasBuffInfo.ItemValueLabel", value);
    showUpgrade(buff);
}

void ConsortiaResearchFrame::showUpgrade(const T_BuffInfo& buff) {
    const bool can = canUpgrade(buff);
    show("CanvasBuffInfo.UpgradeBtnTip", can);
    show("CanvasBuffInfo.UpgradeCanvs", can);
    if (!can) return;
    const bool locked = isLocked(*guildTables().GetBuffInfoNextLvl(buff.ID));
    // The price stands with the present level, and the guild's wealth pays it, not the player's
    // pledges. Having exactly the price is enough.
    const bool enough = Guild::record().wealth >= buff.UpgradeMoney;
    get<D_Image>("CanvasBuffInfo.UpgradeCanvs.ImgBkg")->SetGray(locked || !enough);
    auto* price = get<D_Label>("CanvasBuffInfo.UpgradeCanvs.NumLabel");
    price->SetText(std::to_string(buff.UpgradeMoney));
    price->SetColor(locked ? Locked : enoughColor(enough));
}

// --- Buying, cancelling and upgrading

void ConsortiaResearchFrame::buy(int32_t id) {
    const T_BuffInfo* buff = guildTables().GetBuffInfo(id);
    if (!buff) return;
    if (isLocked(*buff)) return say(TextTooLow);
    // Tests whether there is a time at all, not how long it is: a buff with 0 seconds left still
    // counts as running.
    if (playerDomain->GetDomainBuffSurplusTime(id)) return say(TextRunsAlready);
    if (ownPledges() < buff->CostMoney) return say(TextOwnTooPoor);
    if (playerDomain->buffs().size() >= GuildDomain::MostBuffs) return say(TextTwoRun);
    PayAlertFrame::Instance()->DoPay(PayOwnGuildWealth, buff->CostMoney, PayGuildDomainBuff,
                                     {id, BuyDomainBuff}, this);
}

void ConsortiaResearchFrame::cancel(int32_t id) {
    AlertFrame::Instance()->Show(AlertCancelGuildBuff, std::vector<int64_t>{id, CancelDomainBuff}, this);
}

void ConsortiaResearchFrame::upgrade() {
    const T_BuffInfo* buff = guildTables().GetBuffInfo(m_chosen);
    const T_BuffInfo* next = guildTables().GetBuffInfoNextLvl(m_chosen);
    if (!buff || !next) return;
    if (isLocked(*next)) return say(neededLevel(*next));
    if (Guild::record().wealth < buff->UpgradeMoney) return say(Texts::ClubTooPoor);
    // Passes the id of the present level, not that of the next one.
    ExitFrame::Instance()->Show(AskRaiseBuff, {m_chosen}, this);
}
