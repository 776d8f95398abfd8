// Asks before the player leaves a line-up with unsaved changes: save them, or leave without. Each feature
// that uses it sets what both buttons do, in its install function:
//     FormationAlertFrame::on(FormationArena, {.save = [] { … }, .leave = [] { … }});
#pragma once

#include <functional>

#include "Classes/UI/Base/BaseFrame.h"

// The editors that ask whether to save, by feature.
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

    // If the player wants to save, `save` is called before `leave`.
    struct Answers {
        std::function<void()> save, leave;
    };
    static void on(E_FormationAlertType kind, Answers answers);

    void Show(E_FormationAlertType kind);  // asks whether to save

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;  // private, since callers choose the editor
    void leave();

    E_FormationAlertType m_kind = FormationEnd;
};
