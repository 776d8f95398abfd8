// Shows the player's new level at the sand table, and the fields that this level opens.
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/scene/Scheduler.h"

void PuzzlePlayer::raiseLevel(uint8_t to) {
    if (to <= level || !StaticDB_ST::Instance()->GetSTLvlInfo(to)) return;
    std::map<uint16_t, T_STL_PLOT> plots;
    StaticDB_ST::Instance()->GetAdditionPlots(plots, level, to);
    for (const auto& [cell, plot] : plots)
        if (plot.ImgId) m_revealed.push_back(cell);
    level = to;
    m_levelShow = true;
    stopArea();
    levelRises();
}

void PuzzlePlayer::PlayUpgradeSTL() {
    if (!m_levelShow || m_state != Runs) return;
    Screens::close("STMainFrame", false);
    m_showTime = 0;
    m_showStep = 0;
    engine::Scheduler::schedule(engine::bind(this, &PuzzlePlayer::showFrame));
}

// Shows the new fields one after the other: moves the camera there, then adds the field, then its house.
void PuzzlePlayer::showFrame(float dt) {
    static constexpr struct {
        float at;  // seconds since this field's turn began
        void (PuzzlePlayer::*happens)(int cell);
    } steps[] = {
        {0.5f, &PuzzlePlayer::lookAt}, {0.8f, &PuzzlePlayer::addField}, {1.1f, &PuzzlePlayer::showHouse}};
    constexpr float houseLasts = 1.4f;
    if (m_revealed.empty() || !scene()) return endLevelShow();
    m_showTime += dt;
    if (m_showStep < std::size(steps)) {
        const auto& step = steps[m_showStep];
        if (m_showTime < step.at) return;
        ++m_showStep;
        return (this->*step.happens)(m_revealed.front());
    }
    const SandTableField* field = GetField(m_revealed.front());
    if (field && field->IsFunc() && m_showTime < houseLasts) return;
    m_revealed.pop_front();
    m_showTime = 0;
    m_showStep = 0;
}

void PuzzlePlayer::lookAt(int cell) {
    constexpr float seconds = 0.4f;
    const engine::Point at = scene()->GetCellPosition(cell);
    scene()->GetMapLayer()->CameraMoveTo(int(at.x), int(at.y), seconds);
}

void PuzzlePlayer::addField(int cell) {
    const SandTableField& field = openField(cell);
    m_sharedRevealed |= field.GetType() == SandTableField::Shared;
    scene()->AddPuzzle_Batch({{.block = cell, .pieces = field.plot()->ImgId, .disabled = true}}, {});
    openRegion();
}

void PuzzlePlayer::showHouse(int cell) {
    if (m_fields[cell]->IsFunc()) m_fields[cell]->SyncSandTableFunc();
}

void PuzzlePlayer::endLevelShow() {
    engine::Scheduler::unschedule(engine::bind(this, &PuzzlePlayer::showFrame));
    m_levelShow = false;
    m_revealed.clear();
    if (std::exchange(m_sharedRevealed, false)) RequestSandTablePvpField(LevelRevealsOne);
    load(Screen);
    for (auto& [cell, field] : m_fields) field->UpdateBubble();
    m_events.UpdateAdvancedEvent();
    areaChanged(AreaAtOnce);
}
