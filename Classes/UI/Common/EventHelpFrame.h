// Help about modes and events: their rules and rewards.
#pragma once

#include <cstdint>
#include <functional>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"

enum E_EventHelpType : uint8_t {
    EventHelpHeroBattle = 1,  // invaders attack the town
    EventHelpDefence = 2,     // waves of monsters attack the town, night after night
    EventHelpBestOfThree = 3,
    EventHelpTeamDungeon = 4,
    EventHelpTeamDefend = 5,  // up to four players defend a town
    EventHelpWishingWell = 6,
    EventHelpChampionship = 7,
    EventHelpSevenDays = 8,
    EventHelpRacing = 9,
    EventHelpSlotMachine = 10,
    EventHelpMultiPlayer = 11,  // two players in a dungeon
    EventHelpGuildBoss = 12,
    EventHelpFlame = 13,  // guilds take fire from each other
    EventHelpGuildBattle = 14,
    EventHelpTerritory = 15,
    EventHelpEnd
};

class EventHelpFrame : public FormBase {
public:
    EventHelpFrame();
    static EventHelpFrame* Instance();

    // Hides the calling screen, if there is one, and shows a button to return to it.
    void Show(BaseFrame* caller, E_EventHelpType type);
    void ShowFor(const ScreenTarget& target) override;  // `id` is an `E_EventHelpType`

    // Returns the text id of the current theme, or 0 while the wishing well is closed. The well's feature
    // sets it.
    static std::function<uint32_t()> wishingWellText;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;
    void _initHelpInfo();  // shows rules and rewards
    void _initTitleInfo();
    void _btnClick(D_Control*);

    PagedText m_rules, m_rewards;
    E_EventHelpType m_type = EventHelpHeroBattle;
};
