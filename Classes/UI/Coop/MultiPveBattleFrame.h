// The screen over a battle of two players: four heroes who can be sent and the one who follows, the player's
// spell, the number of the teammate's heroes, and short messages to him. Units land only once the server has
// confirmed them.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"

class Hero;

class MultiPveBattleFrame : public BaseFrame, public BattleScreen, public CoopScreen {
public:
    MultiPveBattleFrame();
    static MultiPveBattleFrame* Instance() { return single<MultiPveBattleFrame>(); }

    E_BattleStatus GetStatus() const override { return IsShow() ? BattleRuns : BattleClosed; }
    bool Deploy(battle::Point& at) override;
    void HeroDead(uint32_t hero) override;
    void Update(float seconds);  // once a second
    void Close(bool animated = false) override;

    // --- Called by the battle, and when the teammate writes or leaves
    void beginRound() override;
    void settle(uint16_t hero, HeroState state) override;
    void placed(const BattleOperationPlace& place) override;
    void UpdateUserPlaceInfoMgr(int frame) override;
    void ResumeAllPlace() override;
    bool IsMultiPveAllHeroDead() const override;
    void ShowMultiPvePassClew(int round) override;
    void ShowMultiPveFriendLeaveClew(bool hasLeft) override;
    void UpdateMultiPveChatContent(const MSG_RESP_MPVE_QUICK_CHAT& message);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    static constexpr int Slots = 4;          // slots for heroes who can be sent
    static constexpr int SpellSlot = Slots;  // the slot after those for heroes, for the spell
    static constexpr int Empty = -1;         // no hero, or no slot
    enum State : uint8_t {
        Free,
        Asked,    // sent, but not confirmed by the server yet
        OnField,  // for the spell: its pause runs
        Dead
    };
    struct Slot {
        int hero = Empty;  // the hero's id; in `SpellSlot`, the spell's id, or 0
        State state = Free;
        int expires = 0;  // in `Asked` and in the spell's pause: the frame in which the slot gets free again
    };
    void initChat();
    Hero* heroOf(int id) const;
    int takeRandomHero();  // removes a hero from `m_waiting` and returns his id; `Empty` if none waits
    void pickNextHero();   // sets `m_next`
    void fill(int slot);   // puts the next hero into the slot
    void showHero(const std::string& path, int id, bool grey);
    void showSpell();
    void showPause();  // shows how much of the spell's pause is left
    void showHealth(uint32_t hero, int most, int now);
    void showFullHealth(int slot);
    void refresh();
    bool canSend(int slot) const;
    void choose(int slot);
    void selectNextSlot(int after);  // selects the first slot after this one whose hero can be sent

    std::array<Slot, Slots + 1> m_slots;
    int m_next = Empty;          // the hero who replaces the first one who dies
    std::vector<int> m_waiting;  // heroes who aren't shown yet
    int m_chosen = Empty;        // the slot whose hero or spell the next tap on the map sends
    int m_frame = 0;             // the latest frame of this round
    bool m_isOver = false;       // the report covers this screen
    bool m_friendLeft = false;
    BattleCourse m_course;
    GuardianPanel m_guardian;
    Effects m_ready;  // the light around the spell while it can be cast
    InnerPop m_chat;
};
