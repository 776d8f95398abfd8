// The screen over a match of the championship: the heroes of both sides enter, and fight for three minutes at
// most. Then it shows the result and the player's stars.
#pragma once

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
    void FinishAttack();
    void RespReport(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT& message);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void enter(int status);
    void showSide(const char* canvas, const HeroChampionshipUserInfo& user);
    void callNext();
    void begin();
    void leaveEarly();
    void showResult();
    void showStars(int before, int now, bool won);
    // A digit in an effect, for `UIEffectPlayer::ChangeTexture`.
    struct Digit {
        int set, place, texture;
    };
    using Digits = std::vector<Digit>;
    // Plays the effect `first`, and after it `then`. `status` selects the variant of both effects.
    void playStars(int first, int then, int status, const Digits& digits = {});

    BattleCourse m_course;
    GuardianPanel m_guardian;
    MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT m_report{};
    int m_next = 0;  // the side that enters next
    Effects m_stars, m_light;
};
