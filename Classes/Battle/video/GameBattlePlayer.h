// Plays the video of a battle. The display gets nearly the same events as in the battle. The paths of units
// are computed again.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "Classes/Battle/kernel/BattleView.h"
#include "Classes/Battle/kernel/Region.h"
#include "Classes/Battle/video/VideoRecords.h"

struct PlayerSpell;

class GameBattlePlayer {
public:
    static GameBattlePlayer* Instance();
    explicit GameBattlePlayer(const BattleTables& tables);
    ~GameBattlePlayer();

    BattleViews views;
    // Makes the record and the figure of a unit that enters.
    std::function<GameObject*(const CBaseObject& unit, const video::Init& entry)> shows;
    // Called when a spell of the recorded player begins to fall, and when he drags one.
    std::function<void(const video::Init& spell)> spellFalls;
    std::function<void(const PlayerSpell& spell)> spellMoves;

    // Enters the replay's state and begins. False for a video whose state can't be entered now.
    bool Play(video::Video video);
    // As `Play`, but without changing the game's state.
    void GameVideoBegin(video::Video video);
    bool GetVideoPlaying() const { return m_playing; }
    void Reset();  // stops, and deletes the video and its units

    int GetCurrFPS() const { return m_frame; }
    void GameVideoPlay();                 // a step of the clock: as many frames as the speed says
    void SetGameVideoPlayerX(int speed);  // `speed`: 1 is the usual one
    void ResetGameVideoPlayerX() { SetGameVideoPlayerX(1); }

    // Null for a unit that hasn't entered yet.
    CBaseObject* unit(uint16_t id) const;
    const std::map<uint16_t, CBaseObject*>& units() const { return m_units; }
    const Region& region() const { return m_region; }

private:
    void VideoPlay();  // plays one frame
    void end();
    void show(const video::Init& entry);
    CBaseObject* create(const video::Init& entry);
    void putOnRoad(CBaseSoldier& hero, uint32_t place);  // in the arena; `place`: see `Init::placeOf`
    void move(const video::MagicMove& entry);
    void play(const video::Section& entry);
    void play(const video::Spell& entry);
    void playSkill(const video::Spell& entry, const T_SkillInfo& skill, CBaseObject& subject,
                   const CBaseObject* other);
    void play(const video::Command& entry);
    bool playAttack(const video::Command& entry, CBaseObject& subject);
    void walkTo(CBaseSoldier& unit, battle::Point cell);
    void hurt(CBaseObject& unit, int64_t damage);
    bool inArena() const { return m_video.head.kind == video::Head::OfArena; }
    template <class Event>
    void tell(const Event& event) const {
        views.tell(event);
    }

    const BattleTables& m_tables;
    AStarWalk m_walk;  // separate, so that replays don't use up the battle's random numbers
    Region m_region;
    video::Video m_video;
    bool m_playing = false;
    uint16_t m_frame = 0;
    int m_speed = 1;
    std::map<uint16_t, CBaseObject*> m_units;             // by the ids in the video
    std::vector<std::unique_ptr<CBaseObject>> m_records;  // all units but buildings, which `m_region` owns
};
