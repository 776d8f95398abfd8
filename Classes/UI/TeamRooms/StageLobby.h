// The lobby of team dungeons and team defence: four stages on a wheel, conditions and rewards of the stage in
// front, the player's tries, and buttons to open a room or to queue for one. Each mode sets where its stages
// come from:
//
//     attachLobby("DungeonSelectCanvas", {.help = EventHelpTeamDungeon, …});
//     m_lobby.open();        when the screen shows its lobby
//     m_lobby.refresh();     after an answer that changes it
//     m_lobby.updateTime();  once a second
//     m_lobby.close();       stops its effects
#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "engine/base/Ref.h"

class D_Canvas;
struct TeamStage;

struct TeamEntries {
    int left = 0, most = 0;
    float next = 0;  // seconds until there is one more try
    int each = 0;    // seconds from one added try to the next
};

class StageLobby : public engine::Ref {
public:
    struct Mode {
        E_EventHelpType help;
        uint16_t ticket;       // the item for one more try
        uint16_t lastOpen;     // later stages can't be entered yet
        bool showsTeamButton;  // in the queue, the line-up's button is grey, not hidden
        std::function<int()> groups;
        std::function<std::vector<const TeamStage*>(int group)> stages;  // groups count from 1
        std::function<std::string(const TeamStage& stage)> name;
        std::function<bool(uint16_t stage)> firstRewardWaits;
        std::function<TeamEntries()> entries;
        std::function<bool()> hasTeam;
        std::function<void()> editTeam, create, join, leaveQueue, leave;
        std::function<void(bool on)> automatic;
    };

    void attach(BaseFrame* frame, const std::string& canvas, Mode mode);
    void setText();

    void open();   // opens the lobby with the last group and stage
    void reset();  // forgets the last group and stage
    void close();
    // Sets the stage that is in front when the lobby opens. An unknown stage changes nothing.
    void choose(uint16_t stage);
    uint16_t stage() const;  // the stage in front; 0: none
    const TeamStage* stageInfo() const;
    bool mayEnter() const;

    void refresh();
    void updateTime();
    void editTeam() { m_mode.editTeam(); }
    void awaitAnswer();  // disables the buttons until the answer, or until none will come
    void showWaiting(int places, int persons);  // for the queue: the seats of a team, and how many are taken
    void setAutomatic(bool on, int persons);    // persons -1: as many as before

private:
    static constexpr int Places = 4, Bars = 8;

    D_Canvas* button(int place) const;
    int stageAt(int place) const { return (place + m_front) % Places; }  // the stage at a place of the wheel
    void showGroup(int group);
    void change(int groups);  // 1: to the next group of stages; -1: to the previous one
    void turnTo(int place);
    void dress();
    void preview();
    void showStage();
    void showRewards();
    void showButtons();
    void showInvitations();
    // Calls the next step of the wheel after some seconds. It can't wait for the end of an effect, as one
    // that can't be played never ends.
    void after(float seconds, std::function<void()> step);

    BaseFrame* m_frame = nullptr;
    D_Canvas* m_canvas = nullptr;
    Mode m_mode;
    int m_group = 0, m_front = 0;  // the group, from 1; and which of its stages is in front, from 0
    std::vector<const TeamStage*> m_stages;
    std::array<int, Places> m_previews{};  // handles of the stages' effects
    int m_wheel = -1,                      // handle of the wheel's effect; -1: none
        m_places = 0,                      // for the queue: the seats of a team
        m_persons = 0;                     // for the queue: how many seats are taken
    bool m_rests = false;                  // the wheel isn't turning, so that the player can turn it
    Effects m_effects, m_ground;
    RequestLock m_lock{[this] {
        if (!m_lock.isTaken()) showButtons();
    }};
};
