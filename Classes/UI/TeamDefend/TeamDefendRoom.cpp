// Part of `TeamDefendFrame`: the room with its members, and their plans, each in an area of the map.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/TeamScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextTurn = 34437, TextNextPlan = 34438 };

TeamScene* ground() { return SceneManager::GetInstance()->FindScene<TeamScene>(SceneKind::TeamRoom); }
std::string seatOf(int seat) { return formatText("RoomCanvas.PlayerCanvas.Player_%d", seat); }

// Draws a hero, or his pet, on a porch.
void post(TeamScene& scene, int area, Hero* hero, const Building& porch) {
    ActionPlayer* actions = ActionPlayer::GetInstance();
    INode* figure = porch.GetNode() ? actions->GetHeroNode(hero, !hero->pet) : nullptr;
    if (!figure) return;
    const T_HeroInfo& row = *hero->GetHeroInfo();
    actions->RegisterRole(figure);
    actions->PlayAction(figure, ActionStand, 0);
    figure->setPosition(ActionPlayer::GetNodeCenteerPosition(porch.GetNode(), *scene.GetMapLayer()));
    scene.AddNode(area, figure, hero, row.Move_Type, float(row.Move_Speed));
}

}  // namespace

void TeamDefendFrame::initRoom() {
    onClick("RoomCanvas.BottomCanvs.BeginBattleCanvs", [] { RequestTeamDefendRoomReady(); });
    onClick("RoomCanvas.BtnCanvas.BtnRotate", [this] { rooms().turnOwn(); });
    onClick("RoomCanvas.BtnCanvas.BtnChange", [this] { rooms().changePlan(); });
    for (int seat = 0; seat < int(TeamSeats::Count); ++seat) {
        onClick(seatOf(seat) + ".CanvasHead", [=, this] { choose(rooms().seats()[size_t(seat)]); });
        onClick(seatOf(seat) + ".CanvasBattePower.ImgClose",
                [=, this] { RequestTeamDefendKickPlayer(rooms().seats()[size_t(seat)]); });
    }
}

void TeamDefendFrame::ShowRoom() {
    if (!IsShow()) return;
    const T_TeamDefendInfo* stage = rooms().stage();
    m_showsPower = true;
    m_selected = 0;
    const bool enters = m_tab != DefendRoom;
    ChangeTab(DefendRoom);
    setText("RoomCanvas.BtnCanvas.BtnRotate.Label", TextTurn);
    setText("RoomCanvas.BtnCanvas.BtnChange.Label", TextNextPlan);
    setText("RoomCanvas.LabelDungeonName", stage ? GetTextInfo(uint32_t(stage->NameID)) : "");
    for (int area = 0; ground() && area < TeamDefend::Areas; ++area)
        ground()->SetAreaEnabled(area, stage && stage->positions.contains(area));
    if (stage) m_lobby.choose(stage->Id);  // the lobby will show this stage again
    for (const auto& [userId, member] : rooms().members()) DrawMember(userId);
    if (enters) openChat();  // the chat stays as it is when others enter
    RefreshRoom();
    RefreshCountdown(0);
}

void TeamDefendFrame::RefreshRoom() {
    if (!IsRoomShown()) return;
    showHeads();
    showButtons();
}

// --- The members' areas

void TeamDefendFrame::ForgetMember(int64_t userId) {
    const auto drawn = m_drawn.extract(userId);
    if (!drawn) return;
    if (ground()) ground()->RemoveArea(drawn.mapped().area);
    for (GameObject* object : drawn.mapped().objects) GameObjectManager::Instance()->DestoryObject(object);
}

void TeamDefendFrame::forgetDrawn() {
    while (!m_drawn.empty()) ForgetMember(m_drawn.begin()->first);
    m_selected = 0;
}

// Draws the hero of a member's porch, and his pet.
void TeamDefendFrame::drawHero(Drawn& drawn, const Building& porch, int id,
                               const TeamDefendBuilding::PorchHero& entry, const TeamDefendPet& pet) {
    if (!entry.id) return;
    HeroSpec spec{.kind = entry.kind, .id = id, .level = entry.level};
    if (pet.hero == entry.id)
        spec.pet = {.kind = pet.kind, .id = pet.kind, .level = pet.level, .skillExp = pet.skillExp};
    Hero* hero = spec.make();
    if (!hero) return;
    for (Hero* figure : {hero, hero->companion}) {
        if (!figure) continue;
        drawn.objects.push_back(figure);
        post(*ground(), drawn.area, figure, porch);
    }
}

void TeamDefendFrame::DrawMember(int64_t userId) {
    ForgetMember(userId);
    const TeamDefendPlayerInfo* member = rooms().member(userId);
    TeamScene* scene = ground();
    if (!IsRoomShown() || !member || !scene) return;
    Drawn& drawn = m_drawn[userId];
    drawn.area = member->area;
    const TeamDefendBuilding& layout = member->layout;
    const auto houses = Message::entries(layout.houses, layout.count);
    size_t porch = 0, tower = 0;
    for (size_t i = 0; i < houses.size(); ++i) {
        auto* building = static_cast<Building*>(
            GameObjectManager::Instance()->CreateObject(ObjectBuilding, houses[i].kind));
        if (!building) continue;
        building->SetID(int(i) + 1);
        building->SetPos(houses[i].x, houses[i].y);
        building->SetLvl(levelIn(layout, houses[i].kind));
        building->SetWorkTime(0);
        const bool fits = scene->AddBuilding(member->area, building);
        if (fits) drawn.objects.push_back(building);
        if (building->isA(HouseKind::HeroPorch) && porch < std::size(layout.porches)) {
            const size_t place = porch++;
            if (fits)
                drawHero(drawn, *building, int(place) + 1, layout.porches[place],
                         member->helpers.pets[place]);
        } else if (building->takesCrew() && tower < std::size(layout.towers)) {
            const TeamDefendBuilding::Crew& crew = layout.towers[tower++];
            if (fits) scene->SetAdvancedStatus(building, {crew.levels[0], crew.levels[1], crew.levels[2]});
        }
        if (!fits) GameObjectManager::Instance()->DestoryObject(building);
    }
    if (layout.rotation) scene->RotateArea(member->area, layout.rotation);
    if (userId == ownId()) select(userId);
}

bool TeamDefendFrame::CheckSetPos(int place) {
    const T_TeamDefendInfo* stage = rooms().stage();
    return IsRoomShown() && stage && stage->positions.contains(place);
}

void TeamDefendFrame::SelectRoomPos(int place) {
    if (const TeamDefendPlayerInfo* member = rooms().memberAt(place))
        select(member->userId);
    else
        RequestTeamDefendChangePosition(uint8_t(place));
}

// --- The members' heads

void TeamDefendFrame::select(int64_t userId) {
    m_selected = userId;
    const TeamDefendPlayerInfo* member = rooms().member(userId);
    if (ground()) ground()->SetSelectedArea(member ? member->area : TeamScene::NoPlace);
    for (int seat = 0; seat < int(TeamSeats::Count); ++seat)
        show(seatOf(seat) + ".CanvasHead.ImgHeadSel", userId && rooms().seats()[size_t(seat)] == userId);
}

// A tap on the highlighted head hides or shows the battle power of all members.
void TeamDefendFrame::choose(int64_t userId) {
    if (m_selected == userId) m_showsPower = !m_showsPower;
    select(userId);
    showHeads();
}

void TeamDefendFrame::showHeads() {
    if (!rooms().member(ownId())) return;
    for (int seat = 0; seat < int(TeamSeats::Count); ++seat) {
        auto* head = get<D_Canvas>(seatOf(seat));
        const TeamDefendPlayerInfo* member = rooms().member(rooms().seats()[size_t(seat)]);
        head->Show("CanvasHead", member);
        head->Show("BkImg", !member);
        head->Show("CanvasBattePower", member && m_showsPower);
        if (!member) continue;
        if (const T_NobilityInfo* rank = itemTables().GetNobilityInfo(member->nobility)) {
            head->SetPicture("CanvasHead.ImgHead", rank->Icon);
            head->SetPicture("CanvasHead.ImgHeadNum", rank->Icon1);
        }
        head->Show("CanvasHead.ImgHeadSel", member->userId == m_selected);
        head->SetText("CanvasBattePower.LabelName", member->name);
        head->SetText("CanvasBattePower.LabelBattlePower",
                      std::to_string(GetTeamDefendPower(member->layout)));
        head->Show("CanvasBattePower.ImgClose", rooms().isMaster() && member->userId != ownId());
    }
}

void TeamDefendFrame::Invite(int64_t userId) {
    RequestTeamDefendInviteFriend(userId, uint32_t(rooms().GetTeamDefendPowerByUserId(ownId())));
}
