// Asks before a line-up with unsaved changes is left: save them, or go on without. Every screen with a
// line-up says from its feature's front door what both mean:
//     FormationAlertFrame::on(FormationArena, {[] { … save }, [] { … leave }});
#pragma once

#include <functional>

#include "Classes/UI/Base/BaseFrame.h"

enum E_FormationAlertType {
    FormationTeams = 1,
    FormationArena = 2,
    FormationRacing = 3,
    FormationBoss = 4,
    FormationCoop = 5,
    FormationChampionship = 6,
    FormationTeamDefend = 7,
    FormationBestOfThree = 8,
    FormationHotKeys = 9,
    FormationEnd
};

class FormationAlertFrame : public BaseFrame {
public:
    FormationAlertFrame();
    static FormationAlertFrame* Instance() { return single<FormationAlertFrame>(); }

    // Leaving follows in any case, after the saving if the player wants that.
    struct Ways {
        std::function<void()> save, leave;
    };
    static void on(E_FormationAlertType kind, Ways ways);

    void Show(E_FormationAlertType kind);

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    void leave();

    E_FormationAlertType m_kind = FormationEnd;
};
