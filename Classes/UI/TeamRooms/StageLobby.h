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

struct LobbyTries {
    int left = 0, most = 0;
    float next = 0;  // seconds until there is one more try
    int each = 0;    // seconds from one added try to the next
};

class StageLobby : public engine::Ref {
public:
    struct Mode {
        E_EventHelpType help;         // what the help button explains
        uint16_t ticket;              // the item for one more try
        uint16_t lastOpen;            // later stages can't be entered yet
        bool showsTeamButton;         // in the queue, the line-up's button is grey, not hidden
        std::function<int()> groups;  // how many groups of stages there are
        std::function<std::vector<const TeamStage*>(int group)> stages;  // groups count from 1
        std::function<std::string(const TeamStage& stage)> name;
        // Whether the player can still get the reward for a first victory in this stage.
        std::function<bool(uint16_t stage)> firstRewardWaits;
        std::function<LobbyTries()> tries;
        std::function<bool()> hasTeam;  // whether the player has a line-up or plan to enter with

        // --- Called when the player taps a button
        std::function<void()> editTeam, create, join, leaveQueue;
        std::function<void()> leave;  // closes the screen, after which the list of invitations opens
        std::function<void(bool on)> setAutomatic;  // see `RequestRoomBattleAuto`
    };

    // Called once. `canvas`: the path of the lobby in the layout of `frame`.
    void attach(BaseFrame* frame, const std::string& canvas, Mode mode);
    void setText();

    void open();   // opens the lobby with the last group and stage
    void reset();  // forgets the last group and stage
    void close();
    // Sets the stage that is in front when the lobby opens. An unknown stage changes nothing.
    void choose(uint16_t stage);
    uint16_t stage() const;  // the stage in front; 0: none

    void refresh();
    void updateTime();
    void editTeam() { m_mode.editTeam(); }
    void awaitAnswer();                      // disables the buttons until the answer, or until none will come
    void showQueue(int seats, int persons);  // shows the seats of a team, and how many are taken
    void showPersons(int persons) { showQueue(m_seats, persons); }
    void showAutomatic(bool on);  // shows whether the battle may begin without asking the player

private:
    static constexpr int Places = 4;  // places on the wheel; place 0 is in front
    static constexpr int Bars = 8;    // one bar for each try

    const TeamStage* frontStage() const;  // null: none
    bool mayEnter() const;                // whether the player may enter the stage in front
    D_Canvas* button(int place) const;
    int stageAt(int place) const { return (place + m_front) % Places; }  // an index of `m_stages`
    void tagButtons();
    void showGroup(int group);
    void changeGroup(int step);  // 1: to the next group of stages; -1: to the previous one
    void turnTo(int place);      // brings the stage at this place to the front
    void fillWheel();            // shows the ground and the enemies of each stage
    void playFront();            // plays the animation of the stage in front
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
    int m_group = 0;                         // the shown group, from 1; 0: no group was shown yet
    int m_front = 0;                         // which stage is in front, an index of `m_stages`
    std::vector<const TeamStage*> m_stages;  // the stages of the group
    std::array<int, Places> m_animations{};  // handles of the stages' animations; 0: not played yet
    int m_wheel = -1;                        // handle of the wheel's effect; -1: none
    int m_seats = 0, m_persons = 0;          // see `showQueue`
    bool m_rests = false;                    // the wheel isn't turning, so that the player can turn it
    Effects m_effects, m_background;         // `m_effects`: the wheel and the animations
    // Called when the answer has arrived, or when none will come.
    RequestLock m_lock{[this] {
        if (!m_lock.isTaken()) showButtons();
    }};
};
