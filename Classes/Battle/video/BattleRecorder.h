// Listens to a battle and writes down what there is to see, frame by frame, for its video.
#pragma once

#include <set>

#include "Classes/Battle/kernel/BattleView.h"
#include "Classes/Battle/video/VideoRecords.h"

class Battle;

class BattleRecorder final : public BattleView {
public:
    // Records into a file that is uploaded; or, for battles that nobody sees, to the end of `into`.
    explicit BattleRecorder(const Battle& battle, std::string* into = nullptr)
        : m_battle(battle), m_into(into) {}

    // A spell of the player falls; it works later, when it has landed.
    void spellFalls(uint16_t spell, uint8_t level, battle::Point at);

    void on(const battle::Begins&) override;
    void on(const battle::Frame&) override;
    void on(const battle::Ends&) override;
    void on(const battle::Enters&) override;
    void on(const battle::HealthChanges&) override;
    void on(const battle::Leaves&) override;
    void on(const battle::Returns&) override;
    void on(const battle::Walks&) override;
    void on(const battle::Stops&) override;
    void on(const battle::GoesOn&) override;
    void on(const battle::Appears&) override;
    void on(const battle::Aims&) override;
    void on(const battle::Strikes&) override;
    void on(const battle::Hits&) override;
    void on(const battle::Rebounds&) override;
    void on(const battle::GainsMP&) override;
    void on(const battle::Shoots&) override;
    void on(const battle::Casts&) override;
    void on(const battle::Pulses&) override;
    void on(const battle::SpellEnds&) override;
    void on(const battle::SpellMoves&) override;
    void on(const battle::SpendsMP&) override;
    void on(const battle::Hurts&) override;
    void on(const battle::BuffBegins&) override;
    void on(const battle::BuffEnds&) override;
    void on(const battle::ChangesShape&) override;

private:
    // Writes the frames so far; at the end also the foot, and has the video uploaded.
    void PackageBattleMsg(bool ends);
    bool inArena() const;
    bool fights() const;  // whether the fight is running; always true for battles that nobody sees
    // Begins the video with the fight: cuts out the wait before it, and places units that have moved since.
    void StartREC();

    video::T_GameVideo& currentFrame();  // returns the record of the current frame
    // Returns the record for units that enter, blows and skills. Videos contain these even if they happen
    // before the fight.
    video::T_GameVideo& keptFrame();
    video::Section& section(const CBaseObject& unit);
    video::Spell& spell(const CBaseObject& unit, uint16_t skill);
    video::Command& command(const CBaseObject& unit, uint8_t flags, uint8_t what = video::Command::Walk);
    // Return the last blow of the current frame if this unit gives or takes it, otherwise null.
    video::Section* blowBy(const CBaseObject& attacker);
    video::Section* blowOn(const CBaseObject& target);
    video::Section* lastBlow();

    const Battle& m_battle;
    std::string* const m_into;
    video::Frames m_frames;
    // `m_lastSetUp`: the last frame before the fight that is kept. `m_skippedFrames`: how many were cut out
    // after it.
    uint16_t m_frame = 0, m_lastSetUp = 0, m_skippedFrames = 0;
    uint16_t m_index = 0;    // index of the next section or spell in this frame
    uint16_t m_records = 0;  // number of records written so far
    // `m_recording`: this battle gets a video. `m_started`: `StartREC` was called.
    bool m_recording = false, m_started = false;
    std::set<uint16_t> m_moved;  // ids of units that have moved before the fight
    std::map<uint16_t, std::pair<uint16_t, uint16_t>> m_dragged;  // each spell's last position, by id
};
