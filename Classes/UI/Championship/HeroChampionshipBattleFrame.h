// The screen over a match of the championship: the heroes of both sides enter, and fight for three minutes at
// most. Then it shows the result and the player's stars.
#pragma once

#include <optional>
#include <vector>

#include "Classes/Net/NetCenter/ChampionshipMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"

class HeroChampionshipBattleFrame : public BaseFrame {
public:
    HeroChampionshipBattleFrame();
    static HeroChampionshipBattleFrame* Instance() { return single<HeroChampionshipBattleFrame>(); }

    enum E_HeroChampionshipBattleStatus {
        HeroesEnter = 0,
        Prepare = 1,
        Fight = 2,
        WaitForResult = 3,
        Ended = 4
    };
    int status() const { return m_course.phase(); }
    void Update(float seconds);
    void FinishAttack();  // called when the battle has ended
    void RespReport(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT& message);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void enter(E_HeroChampionshipBattleStatus status);
    void showSide(const char* canvas, const HeroChampionshipUserInfo& user);
    void enterNextSide();  // lets the heroes of a side enter; after both sides, begins `Prepare`
    void startFight();
    void leaveEarly();
    void showResult();
    void showStars(int before, int now, bool won);
    // A digit in an effect: the arguments of `UIEffectPlayer::ChangeTexture`.
    struct Digit {
        int part, node, status;
    };
    using Digits = std::vector<Digit>;
    // Plays the effect `first`, and after it `then`. `status` selects the variant of both effects.
    void playStars(int first, int then, int status, const Digits& digits = {});

    BattleCourse m_course;
    GuardianPanel m_guardian;
    std::optional<MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT> m_report;  // empty until it has arrived
    int m_side = 0;            // the side that enters next, an `E_Game_Camp_State`
    Effects m_stars, m_light;  // `m_light`: behind the ribbon
};
