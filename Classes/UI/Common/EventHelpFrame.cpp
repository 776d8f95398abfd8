#include "Classes/UI/Common/EventHelpFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/base/RowOrder.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"

namespace {

enum : uint32_t {
    TextClubBattleRules = 34596,
    TextClubBattlePrizes = 34597,
    TextInvadersRules = 34729,
    TextNightRules = 34730,
    TextBestOfThreeRules = 34731,
    TextTeamDungeonRules = 34732,
    TextTeamDefenceRules = 34733,
    TextInvadersPrizes = 34736,
    TextNightPrizes = 34737,
    TextBestOfThreePrizes = 34738,
    TextTeamDungeonPrizes = 34739,
    TextTeamDefencePrizes = 34740,
    TextFirstWeekRules = 34819,
    TextFirstWeekPrizes = 34820,
    TextRaceRules = 34843,
    TextRacePrizes = 34844,
    TextPrizes = 34847,
    TextClubBossRules = 36514,
    TextClubBossPrizes = 36515,
    TextFlameRules = 44049,
    TextFlamePrizes = 44050,
    TextTerritoryRules = 101025,
    TextTerritoryPrizes = 101026,
    TextWellClosed = 116004,
    TextInTheWell = 116007,
    TextWellRules = 116008,
    TextSeasonRules = 117035,
    TextSeasonPrizes = 117036,
    TextSlotRules = 121004,
    TextSlotPrizes = 121005,
    TextCoopRules = 124003,
    TextCoopPrizes = 124004
};

struct Page {
    E_EventHelpType type{};
    uint32_t rules = 0, rewards = 0;  // the two texts, and the titles over them:
    uint32_t rulesName = Texts::HowItWorks, rewardsName = Texts::WhatYouWin;
    uint32_t title = Texts::Help;
};
constexpr Page pages[] = {
    {.type = EventHelpHeroBattle, .rules = TextInvadersRules, .rewards = TextInvadersPrizes},
    {.type = EventHelpDefence, .rules = TextNightRules, .rewards = TextNightPrizes},
    {.type = EventHelpBestOfThree, .rules = TextBestOfThreeRules, .rewards = TextBestOfThreePrizes},
    {.type = EventHelpTeamDungeon, .rules = TextTeamDungeonRules, .rewards = TextTeamDungeonPrizes},
    {.type = EventHelpTeamDefend, .rules = TextTeamDefenceRules, .rewards = TextTeamDefencePrizes},
    {.type = EventHelpWishingWell,
     .rules = TextWellRules,
     .rewards = TextWellClosed,
     .rulesName = Texts::Rules,
     .rewardsName = TextInTheWell},
    {.type = EventHelpChampionship, .rules = TextSeasonRules, .rewards = TextSeasonPrizes},
    {.type = EventHelpSevenDays, .rules = TextFirstWeekRules, .rewards = TextFirstWeekPrizes},
    {.type = EventHelpRacing,
     .rules = TextRaceRules,
     .rewards = TextRacePrizes,
     .rulesName = Texts::Rules,
     .rewardsName = TextPrizes},
    {.type = EventHelpSlotMachine, .rules = TextSlotRules, .rewards = TextSlotPrizes},
    {.type = EventHelpMultiPlayer, .rules = TextCoopRules, .rewards = TextCoopPrizes},
    {.type = EventHelpGuildBoss,
     .rules = TextClubBossRules,
     .rewards = TextClubBossPrizes,
     .title = Texts::Rules},
    {.type = EventHelpFlame, .rules = TextFlameRules, .rewards = TextFlamePrizes, .title = Texts::Rules},
    {.type = EventHelpGuildBattle,
     .rules = TextClubBattleRules,
     .rewards = TextClubBattlePrizes,
     .title = Texts::Rules},
    {.type = EventHelpTerritory,
     .rules = TextTerritoryRules,
     .rewards = TextTerritoryPrizes,
     .title = Texts::Rules},
};
static_assert(hasRowForEach(pages, &Page::type, EventHelpHeroBattle, EventHelpEnd - 1));

const Page& pageOf(E_EventHelpType type) {
    static constexpr Page empty{};
    return type >= EventHelpHeroBattle && type < EventHelpEnd ? pages[type - EventHelpHeroBattle] : empty;
}

std::string textOf(uint32_t id) { return id ? GetTextInfo(id) : std::string(); }

}  // namespace

std::function<uint32_t()> EventHelpFrame::wishingWellText;

EventHelpFrame::EventHelpFrame() : FormBase("EventHelp.xml") {}
EventHelpFrame* EventHelpFrame::Instance() { return single<EventHelpFrame>(); }

void EventHelpFrame::Show(BaseFrame* caller, E_EventHelpType type) {
    m_caller = caller;
    m_type = type;
    if (caller) caller->Close(false);
    FormBase::Show();
}

void EventHelpFrame::ShowFor(const ScreenTarget& target) { Show(nullptr, E_EventHelpType(target.id)); }

void EventHelpFrame::_initUI() {
    FormBase::_initUI();
    m_rules.attach(get<D_Canvas>("HelpCanvs.RuleCanvs"), {.label = "LabelTip", .text = "RuleScrollLabTip"});
    m_rewards.attach(get<D_Canvas>("HelpCanvs.RewardIntroCanvs"),
                     {.label = "LabelTip", .text = "RewardScrollLabTip"});
    onClick("BackImg", &EventHelpFrame::_btnClick);
}

void EventHelpFrame::_setText() {
    FormBase::_setText();
    _initTitleInfo();
}

void EventHelpFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    _initTitleInfo();
    _initHelpInfo();
}

void EventHelpFrame::_initTitleInfo() {
    const Page& page = pageOf(m_type);
    SetTitle(GetTextInfo(page.title));
    setText("HelpCanvs.RuleCanvs.SelectNameLabel", page.rulesName);
    setText("HelpCanvs.RewardIntroCanvs.SelectNameLabel", page.rewardsName);
}

void EventHelpFrame::_initHelpInfo() {
    const Page& page = pageOf(m_type);
    const uint32_t theme = m_type == EventHelpWishingWell && wishingWellText ? wishingWellText() : 0;
    m_rules.SetText(textOf(page.rules));
    m_rewards.SetText(textOf(theme ? theme : page.rewards));
}

// The back button returns to the calling screen. The close button leads to the town; outside of it, the
// calling screen may be the only one, as the lobby of team defence.
void EventHelpFrame::_btnClick(D_Control*) { closeToCaller(); }
void EventHelpFrame::_closeClickEvt(D_Control* control) {
    if (GameLogic::Instance()->GetState() == StateMainCity)
        FormBase::_closeClickEvt(control);
    else
        closeToCaller();
}
