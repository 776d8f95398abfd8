#include "Classes/UI/HeroBattle/HeroBattleFrame.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/HeroBattle/HeroBattle.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Defence/NightRewards.h"
#include "Classes/UI/HeroBattle/HeroBattleShowHeroFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr int RewardCells = 5;  // "ItemCanvas0" to "ItemCanvas4" in the layout
// Shown as the limit of attempts, whatever limit the table has.
constexpr int ShownAttempts = 6;
enum : uint32_t {
    TextBattleLevel = 994320,
    TextNextFree = 1922,
    TextOthersCame = 1923,
    TextStart = 34171,
    TextNotYetHard = 34524,
    TextRefresh = 34940,
    TextBrings = 36525,
    TextFollowers = 36526,
    TextHard = 36527,
    TextBeaten = 36528,
    TextFree = 36529,
    TextVideo = 38902,
    TextNormal = 992302,
    TextNotRefreshed = 992300
};

// The pages. The tabs `Normal` and `Hard` begin with `InvadersPage`; once the player has chosen an invader,
// `LevelsPage` replaces it.
const std::string InvadersPage = "CanvsMain.CanvasPageHero", LevelsPage = "CanvsMain.CanvasPage_1",
                  RankingPage = "CanvsMain.CanvasPage_2";

// Shows an invader on his card; hard ones have another background.
void showInvader(D_Canvas* card, const T_HeroInfo& hero, bool hard, bool beaten) {
    card->SetText("LabelHeroName", uint32_t(hero.NameID));
    card->SetPicture("BaseCanvs.ImgHero", hero.Icon_a);
    card->Find<D_Image>("BaseCanvs.ImgHero")->SetGray(beaten);
    card->SetPicture("BkImg", hard ? "ui/res/defensivebattle/hero_battle_hero_hard_bkg.png"
                                   : "ui/res/defensivebattle/hero_battle_hero_bkg.png");
    card->SetPicture("nameBkImg", hard ? "ui/res/defensivebattle/hero_battle_hero_hard_name_bkg.png"
                                       : "ui/res/defensivebattle/hero_battle_hero_name_bkg.png");
}

}  // namespace

// --- The window

void HeroBattleFrame::_initUI() {
    FormBase::_initUI();
    find(m_offers, InvadersPage + ".ListBoxBattleHero");
    find(m_levels, LevelsPage + ".ListBoxEntrance");
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"});
    m_tabs.onChoose([this](int tab) { _setFrameTab(tab); });
    m_ranking.attach(this, RankingPage);
    onClick("HelpCanvas", [this] { EventHelpFrame::Instance()->Show(this, EventHelpHeroBattle); });
    onClick("BackImg", [this] { showPage(InvadersPage); });
    onClick(LevelsPage + ".ButtonStart", [this] { startClick(); });
    onClick(InvadersPage + ".ButtonAllHero",
            [this] { HeroBattleShowHeroFrame::Instance()->Show(this, isHard()); });
    onClick(InvadersPage + ".ButtonRefresh", [this] { refreshOffer(); });
    onClick(InvadersPage + ".AddImage", [this] {
        if (GetMainPlayer()->heroBattleAttempts < defenceTables().heroBattleLimits().DungenNum)
            FunctionHelp::WantToDo(HelpUseItem, HeroBattleTicket, this);
    });
    onClick(InvadersPage + ".TapJoyCanvas", [this] {
        ResetTapJoyStatus();
        MyReqTapJoyPlacementVideoOffer();
    });
}

void HeroBattleFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(Normal, TextNormal);
    m_tabs.setText(Hard, TextHard);
    m_tabs.setText(Ranking, Texts::Ranking);
    setText(LevelsPage + ".ButtonStart.Label", TextStart);
    setText(LevelsPage + ".GetTitleLabel", TextBrings);
    setText(InvadersPage + ".ButtonRefresh.Label", TextRefresh);
    setText(InvadersPage + ".ButtonRefresh.FreeLabel", TextFree);
    setText(InvadersPage + ".TapJoyCanvas.Label", TextVideo);
    setText(InvadersPage + ".LabelCountTitle", Texts::AttacksLeft);
}

void HeroBattleFrame::_initData() {
    FormBase::_initData();
    m_refreshing = false;
    m_hero = 0;
    enableButtons(true);
    const int64_t user = GetMainPlayer()->GetUserId();
    if (std::exchange(m_user, user) != user) {
        m_lock.release();
        m_paysSilently = false;
        m_level = 1;
    }
    m_ranking._initPage2();
    // Requests the number of attempts, since the player may have got a new one by now.
    if (!GetMainPlayer()->heroBattleAttempts) RequestHeroBattleInfo();
    setText(InvadersPage + ".ButtonRefresh.NumLabel",
            std::to_string(defenceTables().heroBattleLimits().Refresh));
    show(InvadersPage + ".TapJoyCanvas", IsTapJoyPlacementContentVideoOfferOpen());
    _setFrameTab(playerHeroBattle->isHardOpen() ? Hard : Normal);
    Update();
}

void HeroBattleFrame::Refresh() {
    if (!IsShow()) return;
    enableButtons(true);
    showInvaders();
}

void HeroBattleFrame::showInvaders() {
    if (m_tabs.selected() != Ranking) {
        _refreshListBoxBattle();
        _initListBoxBattleHero();
        // If the chosen hero isn't offered any more, or is beaten, the player has to choose again.
        if (m_hero && !playerHeroBattle->waits(m_hero, isHard())) {
            m_hero = 0;
            showPage(InvadersPage);
        }
    }
    Update();
}

void HeroBattleFrame::_doClose() {
    FormBase::_doClose();
    m_ranking.hideMenu();
}

void HeroBattleFrame::showPage(const std::string& page) {
    for (const std::string& each : {InvadersPage, LevelsPage, RankingPage}) show(each, each == page);
    show("BackImg", page == LevelsPage);
    show("HelpCanvas", page != LevelsPage);
    m_ranking.hideMenu();
}

void HeroBattleFrame::_setFrameTab(int tab) {
    if (tab == Hard && !playerHeroBattle->isHardOpen()) return say(TextNotYetHard);
    m_tabs.select(tab);
    if (tab == Ranking) {
        showPage(RankingPage);
        return m_ranking.requestRanks();
    }
    showPage(InvadersPage);
    m_hero = 0;
    // Chooses the highest level on this tab that the player may fight.
    const int lastLevel = tab == Hard ? HeroBattle::LastOpen : HeroBattle::LevelsAPage;
    m_level = std::min(playerHeroBattle->cleared + 1, lastLevel);
    _refreshListBoxBattle();
    const int row = HeroBattle::shown(m_level) - 1;
    scrollTo(m_levels, row);
    _initListBoxBattleHero();
}

// --- The invaders

void HeroBattleFrame::_initListBoxBattleHero() {
    constexpr bool toEnd = true;
    m_offers->RemoveAll();
    const HeroInvadeData* offer = playerHeroBattle->offer(isHard());
    if (!offer) return;
    for (size_t i = 0; i < std::size(offer->heroes); ++i) {
        const uint16_t id = offer->heroes[i];
        const T_HeroInfo* hero = heroTables().GetHeroInfo(id);
        if (!hero) continue;
        auto* card = m_offers->Append(toEnd)->Find<D_Canvas>("CanvasItem");
        showInvader(card, *hero, isHard(), offer->beaten[i]);
        card->setTag(id);
        card->RemoveAllEvent();
        onTap(card, this, [this, id] { _clickBattleHeroListEvt(id); });
    }
}

void HeroBattleFrame::_clickBattleHeroListEvt(uint16_t id) {
    const T_HeroInfo* hero = heroTables().GetHeroInfo(id);
    if (!hero) return;
    const bool beaten = playerHeroBattle->isBeaten(id, isHard());
    if (beaten) return say(TextBeaten);
    m_hero = id;
    showPage(LevelsPage);
    showInvader(get<D_Canvas>(LevelsPage + ".HeroCanvasInfo"), *hero, isHard(), beaten);
    _refreshListBoxBattle();
    _initRewardInfo();
}

// --- Levels of the chosen invader, and their rewards

void HeroBattleFrame::_refreshListBoxBattle() {
    // Each level in the list has a canvas for each look.
    const std::string closed = "CloseBattleCanvas", open = "OpenBattleCanvas", chosen = "SelectBattleCanvas";
    const auto lookOf = [&](int level) {
        if (level == m_level) return chosen;
        return playerHeroBattle->isOpen(level) ? open : closed;
    };
    buildInPlace(m_levels, HeroBattle::LevelsAPage);
    const int firstLevel = isHard() ? HeroBattle::LevelsAPage + 1 : 1;
    for (int i = 0; i < m_levels->Count(); ++i) {
        const int level = firstLevel + i;
        auto* item = m_levels->Data(i)->Find<D_Canvas>("CanvasItem");
        const std::string look = lookOf(level);
        for (const std::string& each : {closed, open, chosen}) {
            item->Show(each, each == look);
            item->SetText(each + ".LabelName",
                          formatText(GetTextInfo(TextBattleLevel), HeroBattle::shown(level)));
        }
        item->Show("NotOpen", level > HeroBattle::LastOpen);
        item->SetText("NotOpen", Texts::MoreToCome);
        item->setTag(level);
        item->RemoveAllEvent();
        onTap(item, this, [this, level] {
            m_level = level;
            _refreshListBoxBattle();
            _initRewardInfo();
        });
        item->SetTouchEnable(look == open);
    }
}

void HeroBattleFrame::_initRewardInfo() {
    setText(
        LevelsPage + ".HeroNumLabel",
        formatText(GetTextInfo(TextFollowers), defenceTables().GetHeroBattleHeroNumByHero(m_hero, m_level)));
    int cell = 0;
    const auto add = [&](const T_HeroBattleRewardInfo& reward, const std::string& count) {
        if (cell == RewardCells) return;
        auto* canvas = get<D_Canvas>(LevelsPage + formatText(".ItemCanvas%d", cell++));
        showNightReward(canvas, {.type = reward.type, .id = reward.id, .amount = reward.amount}, this);
        canvas->SetText("Num", count);
    };
    for (const auto& [kind, group] : defenceTables().GetHeroBattleHeroRewardByHero(m_hero, m_level)) {
        const T_HeroBattleRewardInfo &least = group.rewards.front(), &most = group.rewards.back();
        if (kind == NightThing) {  // each item has a cell of its own; its id is in `amount`
            for (const auto& [item, amount] : group.values) add({.type = kind, .amount = item}, "1");
        } else {
            add(least, kind == NightHero ? "1" : formatText("%d–%d", least.amount, most.amount));
        }
    }
    for (; cell < RewardCells; ++cell) show(LevelsPage + formatText(".ItemCanvas%d", cell), false);
}

// --- Attempts, and refreshing the offer

void HeroBattleFrame::Update() {
    if (!IsShow()) return;
    showAttempts();
    showRefresh();
}

void HeroBattleFrame::showAttempts() {
    const int attempts = GetMainPlayer()->heroBattleAttempts;
    const int most = defenceTables().heroBattleLimits().DungenNum;
    const bool hasTicket = playerItemUse->CanUseItem(HeroBattleTicket);
    // Without attempts and tickets the button is only grey, not disabled: a tap tells the player
    // why he can't start.
    get(LevelsPage + ".ButtonStart")->SetGray(!attempts && !hasTicket);
    show(InvadersPage + ".LabelTimeNum", attempts < most);
    setText(InvadersPage + ".LabelTimeNum",
            FormateTime(int64_t(playerHeroBattle->nextAttempt), FormateSeconds));
    setText(InvadersPage + ".LabelCount", formatText("%d/%d", attempts, ShownAttempts));
    const bool mayAdd = attempts < most && hasTicket;
    show(InvadersPage + ".AddImage", mayAdd);
    if (!mayAdd) playerItemUse->CloseUseItemAlertFrame(HeroBattleTicket);
}

void HeroBattleFrame::showRefresh() {
    const float seconds = playerHeroBattle->nextRefresh;
    // Shows what a tap costs right now. The clock may reach 0 a moment before the server gives the free
    // refresh.
    const bool costs = !playerHeroBattle->freeRefreshes;
    for (const char* price : {"Pill", "NumLabel", "ProduceImage"})
        show(InvadersPage + ".ButtonRefresh." + price, costs);
    show(InvadersPage + ".ButtonRefresh.FreeLabel", !costs);
    setText(
        InvadersPage + ".FreeTimeLabel",
        costs && seconds > 0 ? formatText(GetTextInfo(TextNextFree), timeLeftText(int64_t(seconds))) : "");
}

void HeroBattleFrame::refreshOffer() {
    constexpr float pauseSeconds = 0.3f;
    const std::string button = InvadersPage + ".ButtonRefresh";
    enable(button, false);
    get(button)->run(Sequence::create(
        {Delay::create(pauseSeconds), Call::create(engine::bind(this, [this, button] { enable(button); }))}));
    const bool paid = !playerHeroBattle->freeRefreshes, hard = isHard();
    if (!paid || m_paysSilently) return DoRequestHeroInvadeRefresh(paid, hard);
    const int price = defenceTables().heroBattleLimits().Refresh;
    PayAlertFrame::Instance()->DoPay(PayCredits, price, PayHeroInvasion, {paid, hard, price}, this);
}

void HeroBattleFrame::DoRequestHeroInvadeRefresh(bool paid, bool hard) {
    m_refreshing = true;
    if (paid) m_paysSilently = true;
    RequestHeroInvadeRefresh(paid, hard);
}

void HeroBattleFrame::RespHeroInvadeRefresh(const MSG_RESP_HERO_INVADE_REFRESH& answer) {
    // `m_refreshing` stays true until the new invaders arrive in MSG_RESP_HERO_INVADE_INFO.
    if (answer.result == answer.Done) return say(TextOthersCame);
    m_refreshing = false;
    if (answer.result <= answer.LastWithText) say(TextNotRefreshed);
}

void HeroBattleFrame::RespHeroBattleInfo(const MSG_RESP_HERO_INVADE_INFO& message) {
    playerHeroBattle->RespHeroBattleInfo(message, std::exchange(m_refreshing, false));
    if (IsShow()) showInvaders();
}

void HeroBattleFrame::ResetTapJoyStatus() {
    if (layout()) show(InvadersPage + ".TapJoyCanvas", false);
}

// --- Starting the battle

void HeroBattleFrame::enableButtons(bool on) {
    for (const std::string& control : {LevelsPage + ".ButtonStart", std::string("BackImg"),
                                       std::string("CloseImg"), std::string("HelpCanvas")})
        get(control)->SetTouchEnable(on);
}

void HeroBattleFrame::startClick() {
    const bool hasAttempt = GetMainPlayer()->heroBattleAttempts > 0;
    if (!hasAttempt && !playerItemUse->CanUseItem(HeroBattleTicket)) return say(Texts::OftenEnough);
    const int32_t needed = defenceTables().GetHeroBattleNeedPower(m_level);
    if (int64_t(GetMainPlayer()->GetBattlePower()) < needed)
        return AlertFrame::Instance()->Show(AlertTooWeak, {needed}, this);
    if (!hasAttempt) return FunctionHelp::WantToDo(HelpUseItem, TicketAndStart, this);
    DoStartFight();
}

void HeroBattleFrame::DoStartFight() {
    if (!m_hero || !playerHeroBattle->isOpen(m_level) || m_lock.isTaken()) return;
    if (!Battles::setOut({.type = BattleInvasion, .enemy = nullptr, .backSeconds = {}})) return;
    if (!RequestStartHeroBattle(uint16_t(m_level), m_hero)) return Battles::giveUp();
    m_lock.take();
    if (!layout()) return;
    // If there are videos, about half of all starts show the button for one.
    if (IsTapJoyPlacementContentVideoOfferOpen() && randomInt() % 2) show(InvadersPage + ".TapJoyCanvas");
}

void HeroBattleFrame::RespHeroBattleStart(const MSG_RESP_HERO_INVADE_START& message) {
    m_lock.release();
    if (!Battles::answered(BattleInvasion)) return;
    if (message.refused) return Battles::giveUp();
    Close();
    playerHeroBattle->hero = message.hero;
    playerHeroBattle->level = message.level;
    CreateDefensiveBattle(StateHeroInvasion);
}
