/*
 * Marks the tab of the line-up in use and switches to another one on request. `attach` must come
 * first, because `refresh` draws into its canvas and both other functions depend on its mode.
 * `choose` doesn't redraw the tabs; `refresh` does that, with the active number that the team
 * manager gives at that moment.
 */
#include "Classes/UI/SandTable/LineupTabs.h"

#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

namespace {

constexpr engine::Color3 Chosen{255, 255, 255}, Other{219, 215, 178};

std::string tab(int team) { return engine::formatText("CanvasNum%d", team); }

}  // namespace

void LineupTabs::attach(D_Canvas* canvas, EType_Team kind) {
    m_canvas = canvas;
    m_kind = kind;
}

void LineupTabs::refresh() {
    constexpr float normalSize = 1, chosenSize = 1.1f;
    const int active = CHeroTeamMgr::Instance()->GetEnableTeamId(m_kind);
    for (int team = 1; team <= Count; ++team) {
        const bool chosen = team == active;
        m_canvas->Show(tab(team) + ".ImgSelect", chosen);
        m_canvas->Show(tab(team) + ".ImgNormal", !chosen);
        auto* label = m_canvas->Find<D_Label>(tab(team) + ".LabelText");
        label->SetText(std::to_string(team));
        label->SetColor(chosen ? Chosen : Other);
        label->setScale(chosen ? chosenSize : normalSize);
    }
}

void LineupTabs::choose(int team) {
    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    const HeroLineup* lineup = teams->GetTeam(m_kind, team);
    // This comes before the switch, so no mode is asked to use a line-up that is missing or has no
    // heroes.
    if (!lineup || CHeroTeamMgr::IsTeamEmpty(*lineup)) return say(Texts::LineupEmpty);
    switch (m_kind) {
        case TeamSandTable: return teams->RequestActiveHeroTeam(team, LineupSavedAloud);
        case TeamUncharted: return teams->RequestActiveUNCTeam(team);
        case TeamInDungeon:
            // A tap on the tab in use ends here, so the message below appears only for a real
            // change.
            if (team == teams->GetEnableTeamId(m_kind)) return;
            say(Texts::LineupInUse);  // the two functions above say this themselves
            return teams->SetTeamDungeonTeam(team);
        case TeamHome:
        case TeamAny: return;  // these line-ups have no tabs
    }
}
