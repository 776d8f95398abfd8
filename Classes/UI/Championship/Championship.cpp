#include "Classes/UI/Championship/Championship.h"

#include "Classes/Battle/BattleHub.h"
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Championship/HeroChampionshipBattleFrame.h"
#include "Classes/UI/Championship/HeroChampionshipEditFrame.h"
#include "Classes/UI/Championship/HeroChampionshipFrame.h"
#include "Classes/UI/Championship/HeroChampionshipRankFrame.h"
#include "Classes/UI/Championship/InterludeBattleFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"

void InstallChampionshipScreens() {
    HeroChampionshipFrame* home = HeroChampionshipFrame::Instance();
    HeroChampionshipEditFrame* editor = HeroChampionshipEditFrame::Instance();
    HeroChampionshipBattleFrame* battle = HeroChampionshipBattleFrame::Instance();
    Screens::add("HeroChampionshipFrame", [=] { return home; });
    Screens::add("HeroChampionshipRankFrame", [] { return HeroChampionshipRankFrame::Instance(); });
    Screens::add("HeroChampionshipEditFrame", [=] { return editor; });
    Screens::add("HeroChampionshipBattleFrame", [=] { return battle; });
    Screens::add("InterludeBattleFrame", [] { return InterludeBattleFrame::Instance(); });

    Player_HeroChampionship::news.listen([=](ChampionshipNews news) {
        switch (news) {
            case ChampionshipNews::Season: return home->RespHeroChampionshipInfo();
            case ChampionshipNews::Time: return home->Update(0);
            case ChampionshipNews::Bought:
                home->RespHeroChampionshipBuyNum();
                return editor->RespHeroChampionshipBuyNum();
            case ChampionshipNews::Searches:
                home->Close();
                return InterludeBattleFrame::Instance()->PlayStart();
            case ChampionshipNews::NobodyFound:
                // The main screen opens again, and shows the current state.
                if (InterludeBattleFrame::Instance()->IsShow()) home->Show();
                return InterludeBattleFrame::Instance()->PlayEnd();
        }
    });
    Messages::on<MSG_RESP_HERO_CHAMPIONSHIP_REWARD>([=](auto& message) {
        if (message.result) return;  // no reward was paid
        home->RespHeroChampionshipReward();
        say(Texts::PlaceHasPaid);
    });
    Messages::on<MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT>(
        [=](auto& message) { battle->RespReport(message); });
    Messages::on<MSG_RESP_CHAMPIONSHIP_RANKINFO>(
        [=](auto& message) { home->RespChampionshipUserRank(message); });

    SceneHub::get().squares[StateChampionshipLineup] = [=](engine::Point at, const CellTypeInfo* square) {
        editor->SendHero(at, square);
    };
    FormationAlertFrame::on(FormationChampionship, {.save = [=] { editor->SaveTeam(); },
                                                    .leave = [] { playerChampionship->ReturnHome(); }});
    BattleHub::get().modes[StateChampionship].finishAttack = [=] { battle->FinishAttack(); };
    StageHub::get().everySecond.listen([=](float seconds) { battle->Update(seconds); });
    FrameManager::Instance()->onState(StateChampionship, [] { InterludeBattleFrame::Instance()->PlayEnd(); });
    InstallChampionshipGuide();
}
