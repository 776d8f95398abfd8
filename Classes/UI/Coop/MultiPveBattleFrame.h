// The screen over a battle of two players: four heroes who can be sent and the one who follows, the player's
// spell, the number of the teammate's heroes, and short messages to him. Units land only once the server has
// confirmed them.
#pragma once

#include <string>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Logic/Coop/CoopSlots.h"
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
    void initChat();
    void showHero(const std::string& path, int id, bool grey);
    void showSpell();
    void showPause();  // shows how much of the spell's pause is left
    void showHealth(uint32_t hero, int most, int now);
    void showFullHealth(int hero);
    void shrinkCount();  // shows the number of waiting heroes large, and lets it shrink
    void refresh();
    void choose(int slot);

    CoopSlots m_slots;
    bool m_isOver = false;  // the report covers this screen
    bool m_friendLeft = false;
    BattleCourse m_course;
    GuardianPanel m_guardian;
    Effects m_ready;  // the light around the spell while it can be cast
    InnerPop m_chat;
};
