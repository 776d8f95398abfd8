#include "Classes/UI/Camp/CampDungeonFrame.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Camp/CampTeams.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Camp/CampDungeonRewardPopFrame.h"
#include "Classes/UI/Camp/CampLook.h"
#include "Classes/UI/Camp/CampPopFrame.h"
#include "Classes/UI/TeamRooms/InviteFriendFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int CloudEffect = 171, RankEffect = 26;
constexpr int Floors = 5, Middle = 3;  // floors on the screen; the one in the middle is the player's
enum : uint32_t { TextShut = 117049, TextAgain = 125623, TextBegin = 992203 };

}  // namespace

// Not exclusive, so that it stays open behind its windows.
CampDungeonFrame::CampDungeonFrame() : BaseFrame("CampDungeon.xml") {}

void CampDungeonFrame::_initUI() {
    BaseFrame::_initUI();
    get<D_Image>("ImgBkg")->setOpacity(100);
    onClick("HelpCanvas", [] { Screens::show("CampDungeonHelpFrame"); });
    onClick("HomeBtn", [this] { Close(true); });
    onClick("TeamCanvas", [] { Screens::show("CampDungeonTeamFrame"); });
    onClick("AttackBtn", [] { playerCamp->AttackCampDungeon(playerCamp->GetAttackCampDungeonId()); });
    onClick("RankBtn", [] { Screens::show("CampRankFrame", {}); });
    onClick("BossBtn", [this] { openBoss(); });
    onClick(formatText("FloorCanvas.Floor%d.RewardCanvs", Middle), [this] {
        CampDungeonRewardPopFrame* pop = CampDungeonRewardPopFrame::Instance();
        SetPopFrame(pop);
        pop->Show(playerCamp->GetAttackCampDungeonId());
    });
    for (int team = 0; team < CampTeams::Groups; ++team)
        onClick(formatText("TeamSetCanvas.CanvasNum%d", team + 1), [this, team] {
            UserLocalData::Instance()->SetIndex(LocalCampDungeon, team);
            RefreshHeroTeamNum();
            say(Texts::LineupInUse);
        });
}

void CampDungeonFrame::_setText() {
    BaseFrame::_setText();
    setText("TeamCanvas.Label", Texts::Lineup);
    setText("FloorCanvas.Begin.Label", TextBegin);
    for (int team = 1; team <= CampTeams::Groups; ++team)
        setText(formatText("TeamSetCanvas.CanvasNum%d.LabelText", team), std::to_string(team));
}

void CampDungeonFrame::_initData() {
    BaseFrame::_initData();
    m_clouds.play(CloudEffect, get("MapCanvas.ImgCloud"));
    m_ranks.play(RankEffect, get("RankBtn"));
    Refresh();
}

void CampDungeonFrame::Close(bool animated) {
    if (!IsShow()) return;
    m_clouds.stop();
    m_ranks.stop();
    BaseFrame::Close(animated);
    InviteFriendFrame::Instance()->ReSetAll();
    City::refreshBar();
    if (!g_bDoShowFrame) g_bDoCheckNotify = true;
    UserLocalData::Instance()->FlushData(LocalCampDungeon);
}

void CampDungeonFrame::Refresh() {
    if (!IsShow()) return;
    RefreshHeroTeamNum();
    updateInfo();
    updateFloorInfo();
}

void CampDungeonFrame::Update(float) {
    if (IsShow()) updateBossTime();
}

// --- The player's floor, with two below and two above it

void CampDungeonFrame::updateFloorInfo() {
    constexpr const char* stairs[] = {"ui/res/Protector/type1.png", "ui/res/Protector/type1.png",
                                      "ui/res/Protector/type2.png", "ui/res/Protector/type3.png"};
    const int current = playerCamp->GetAttackCampDungeonId();
    for (int i = 1; i <= Floors; ++i) {
        const int floor = current + i - Middle;
        auto* canvas = get<D_Canvas>(formatText("FloorCanvas.Floor%d", i));
        const T_CampDungeonInfo* row = floor > 0 ? dungeonTables().GetCampDungeonInfo(floor) : nullptr;
        canvas->setVisible(row);
        canvas->setTag(floor);
        if (!row) continue;
        const size_t race = row->CampType < std::size(stairs) ? row->CampType : 1;
        canvas->SetPicture("Img", stairs[race]);
        canvas->SetPicture("ImgType", floorSilhouette(int(race)));
        for (const char* picture : {"Img", "ImgType"}) canvas->Find<D_Image>(picture)->SetGray(i > Middle);
        if (i == Middle) canvas->SetText("Name", row->GetName());
    }
    show("FloorCanvas.Begin", current == 0);  // floor 0 is the beginning
    setText("AttackBtn.Label",
            playerCamp->IsCampDungeonFirstAttack(current) ? Texts::GoAndAttack : TextAgain);
}

void CampDungeonFrame::RefreshHeroTeamNum() {
    const int chosen = UserLocalData::Instance()->GetIndex(LocalCampDungeon);
    if (!IsShow() || chosen < 0 || chosen >= CampTeams::Groups) return;
    for (int team = 0; team < CampTeams::Groups; ++team) {
        auto* button = get<D_Canvas>(formatText("TeamSetCanvas.CanvasNum%d", team + 1));
        const bool selected = team == chosen;
        button->Show("ImgSelect", selected);
        button->Show("ImgNormal", !selected);
        button->Find<D_Label>("LabelText")
            ->SetColor(selected ? Color3{255, 255, 255} : Color3{219, 215, 178});
        if (selected)
            button->SetPicture("ImgSelect",
                               formatText("ui/res/button/team_select%d.png", CampTeams::guardianRace(team)));
    }
}

// --- The boss

void CampDungeonFrame::updateInfo() {
    setPicture("BossBtn.ImgBg", playerCamp->GetStatusIcon());
    const auto season = playerCamp->season();
    show("BossBtn",
         playerCamp->hasRankReward() || (season != Player_Camp::Unknown && season != Player_Camp::Shut));
    updateBossTime();
}

void CampDungeonFrame::updateBossTime() {
    const auto season = playerCamp->season();
    const bool counts = season != Player_Camp::Unknown && season != Player_Camp::Shut;
    setText("BossBtn.Time", playerCamp->hasRankReward() ? GetTextInfo(Texts::RewardReady)
                            : counts ? FormateTimeTrim(int64_t(playerCamp->secondsLeft()), 2)
                                     : std::string());
}

void CampDungeonFrame::openBoss() {
    if (playerCamp->hasRankReward()) {
        SetPopFrame(CampPopFrame::Instance());
        return CampPopFrame::Instance()->Show(CampPopFrame::RankReward, 0);
    }
    if (playerCamp->season() == Player_Camp::Unknown) return;
    if (playerCamp->season() == Player_Camp::Shut) return say(TextShut);
    Screens::show("CampBossFrame");
}
