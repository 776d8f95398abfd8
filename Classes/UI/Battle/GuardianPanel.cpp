#include "Classes/UI/Battle/GuardianPanel.h"

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/kernel/SceneBattleOperation.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroGrowth.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ProgressEx.h"

namespace {

// Null if the layout lacks the panel or this part of it.
template <class T = D_Control>
T* part(D_Control* panel, const char* name) {
    auto* canvas = dynamic_cast<D_Canvas*>(panel);
    return canvas ? dynamic_cast<T*>(canvas->GetControl(name)) : nullptr;
}

// Whether the player has woken a guardian of any race. During the guide to the Folk paths, he always has one.
bool isActive(int state) {
    // In the championship, the guardians of all players have the same level; 0: there are none.
    if (state == StateChampionship) return heroCampTables().championshipOfCamps() > 0;
    if (StepManager::Instance()->IsRunning(Guide::CampDungeon)) return true;
    return isProtectorActive();
}

}  // namespace

void GuardianPanel::attach(D_Control* canvas) {
    m_canvas = canvas;
    if (canvas) {
        constexpr uint32_t textWakeThem = 125509;
        canvas->SetTouchEnable(true);
        canvas->AppendEvent(EvtClick, engine::bind(canvas, [](D_Control*) { say(textWakeThem); }));
    }
    NC::AddListener(NC::RageChanges, this, &GuardianPanel::setRage);
    NC::AddListener(NC::GuardianCalls, [this] { showCall(); });
}

void GuardianPanel::setVisible(bool visible) {
    if (D_Control* canvas = m_canvas) canvas->setVisible(visible);
}

void GuardianPanel::show(const std::vector<const Hero*>& heroes, int state) {
    const bool active = isActive(state);
    if (auto* background = part<D_Image>(m_canvas, "ImgBkg")) background->SetGray(!active);
    const ProtectorData guardian = active && SceneBattleSwitcher::Instance()->IsProtectorAvailable(state)
                                       ? GameInstanceManager::GetProtectorData(heroes)
                                       : ProtectorData{};
    if (D_Control* info = part(m_canvas, "Info")) info->setVisible(bool(guardian));
    if (!guardian) return;
    if (auto* level = part<D_Label>(m_canvas, "Info.Num")) level->SetText(levelTextApart(guardian.level));
    const T_HeroCamp* camp = heroCampTables().GetHeroCampInfo(uint16_t(guardian.race));
    m_raceEffect = camp ? camp->EffectId : 0;
    if (auto* picture = part<D_Image>(m_canvas, "Info.Img"); picture && camp) picture->SetImage(camp->Icon_s);
    setRage(0);
}

D_Control* GuardianPanel::visibleInfo() const {
    D_Control* info = part(m_canvas, "Info");
    return info && info->IsVisibleEx() ? info : nullptr;
}

void GuardianPanel::setRage(int value) {
    auto* rage = part<D_ProgressEx>(m_canvas, "Info.Pro");
    if (!rage) return;
    rage->SetContentValue(value);
    rage->setVisible(value > 0);  // an empty bar would look like lost health
}

void GuardianPanel::showCall() {
    constexpr int callEffect = 218;
    D_Control* info = visibleInfo();
    if (!info) return;
    m_call.play(callEffect, info);
    if (D_Control* picture = part(m_canvas, "Info.Img")) m_call.add(m_raceEffect, picture);
}
