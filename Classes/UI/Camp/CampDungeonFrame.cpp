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
#include "Classes/UI/Camp/CampRankFrame.h"
#include "Classes/UI/TeamRooms/InviteFriendFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int CloudEffect = 171, RankEffect = 26;
constexpr int Floors = 5, Middle = 3;  // floors on the screen, from 1; the one in the middle is the player's
enum : uint32_t { TextShut = 117049, TextAgain = 125623, TextBegin = 992203 };

std::string floorCanvas(int place) { return formatText("FloorCanvas.Floor%d", place); }

// Whether there is a boss, or a podium after his season.
bool isBossThere() {
    return playerCamp->season() != Player_Camp::Unknown && playerCamp->season() != Player_Camp::Shut;
}

}  // namespace

// Not exclusive, so that it stays open behind its windows.
CampDungeonFrame::CampDungeonFrame() : BaseFrame("CampDungeon.xml") {}

void CampDungeonFrame::_initUI() {
    BaseFrame::_initUI();
    constexpr uint8_t dusk = 100;  // of 255
    get<D_Image>("ImgBkg")->setOpacity(dusk);
    onClick("HelpCanvas", [] { Screens::show("CampDungeonHelpFrame"); });
    onClick("HomeBtn", [this] { Close(true); });
    onClick("TeamCanvas", [] { Screens::show("CampDungeonTeamFrame"); });
    onClick("AttackBtn", [] { playerCamp->AttackCampDungeon(playerCamp->GetAttackCampDungeonId()); });
    onClick("RankBtn", [] { CampRankFrame::Instance()->Show(CampRankFrame::Dungeon); });
    onClick("BossBtn", [this] { openBoss(); });
    onClick(floorCanvas(Middle) + ".RewardCanvs", [this] {
        CampDungeonRewardPopFrame* pop = CampDungeonRewardPopFrame::Instance();
        SetPopFrame(pop);
        pop->Show(playerCamp->GetAttackCampDungeonId());
    });
    for (int group = 0; group < CampTeams::Groups; ++group)
        onClick(groupButton(group), [this, group] {
            UserLocalData::Instance()->SetIndex(LocalCampDungeon, group);
            RefreshHeroTeamNum();
            say(Texts::LineupInUse);
        });
}

void CampDungeonFrame::_setText() {
    BaseFrame::_setText();
    setText("TeamCanvas.Label", Texts::Lineup);
    setText("FloorCanvas.Begin.Label", TextBegin);
    for (int group = 0; group < CampTeams::Groups; ++group)
        setText(groupButton(group) + ".LabelText", std::to_string(group + 1));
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
    InviteFriendFrame::Instance()->ReSetAll();  // as after a team's room: friends can be invited again
    City::refreshBar();
    // Notices and guides can begin now, unless another screen follows.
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
    const int current = playerCamp->GetAttackCampDungeonId();
    for (int i = 1; i <= Floors; ++i) {
        const int floor = current + i - Middle;
        auto* canvas = get<D_Canvas>(floorCanvas(i));
        const T_CampDungeonInfo* row = floor > 0 ? dungeonTables().GetCampDungeonInfo(floor) : nullptr;
        canvas->setVisible(row);
        canvas->setTag(floor);
        if (!row) continue;
        canvas->SetPicture("Img", floorPicture(row->CampType));
        canvas->SetPicture("ImgType", floorSilhouette(row->CampType));
        for (const char* picture : {"Img", "ImgType"}) canvas->Find<D_Image>(picture)->SetGray(i > Middle);
        if (i == Middle) canvas->SetText("Name", row->GetName());
    }
    show("FloorCanvas.Begin", current == Player_Camp::Entrance);
    setText("AttackBtn.Label",
            playerCamp->IsCampDungeonFirstAttack(current) ? Texts::GoAndAttack : TextAgain);
}

void CampDungeonFrame::RefreshHeroTeamNum() {
    const int chosen = UserLocalData::Instance()->GetIndex(LocalCampDungeon);
    if (!IsShow() || chosen < 0 || chosen >= CampTeams::Groups) return;
    for (int group = 0; group < CampTeams::Groups; ++group)
        markGroupButton(get<D_Canvas>(groupButton(group)), "LabelText", group == chosen);
    setPicture(groupButton(chosen) + ".ImgSelect",
               formatText("ui/res/button/team_select%d.png", CampTeams::guardianRace(chosen)));
}

// --- The boss

void CampDungeonFrame::updateInfo() {
    setPicture("BossBtn.ImgBg", playerCamp->GetStatusIcon());
    show("BossBtn", playerCamp->hasRankReward() || isBossThere());
    updateBossTime();
}

void CampDungeonFrame::updateBossTime() {
    std::string time;
    if (isBossThere()) time = FormateTimeTrim(int64_t(playerCamp->secondsLeft()), 2);
    setText("BossBtn.Time", playerCamp->hasRankReward() ? GetTextInfo(Texts::RewardReady) : time);
}

void CampDungeonFrame::openBoss() {
    if (playerCamp->hasRankReward()) {
        SetPopFrame(CampPopFrame::Instance());
        return CampPopFrame::Instance()->Show(CampPopFrame::RankReward);
    }
    if (playerCamp->season() == Player_Camp::Unknown) return;
    if (playerCamp->season() == Player_Camp::Shut) return say(TextShut);
    Screens::show("CampBossFrame");
}
