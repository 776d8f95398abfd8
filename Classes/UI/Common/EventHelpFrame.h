// Help about modes and events: their rules and rewards.
#pragma once

#include <cstdint>
#include <functional>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"

enum E_EventHelpType : uint8_t {
    EventHelpHeroBattle = 1,
    EventHelpDefence = 2,
    EventHelpBestOfThree = 3,
    EventHelpTeamDungeon = 4,
    EventHelpTeamDefend = 5,
    EventHelpWishingWell = 6,
    EventHelpChampionship = 7,
    EventHelpSevenDays = 8,
    EventHelpRacing = 9,
    EventHelpSlotMachine = 10,
    EventHelpMultiPlayer = 11,
    EventHelpGuildBoss = 12,
    EventHelpFlame = 13,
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

private:
    using FormBase::Show;
    void _initHelpInfo();
    void _initTitleInfo();
    void _btnClick(D_Control*);

    PagedText m_rules, m_rewards;
    E_EventHelpType m_type = EventHelpHeroBattle;
};
