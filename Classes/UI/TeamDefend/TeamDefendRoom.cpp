// Part of `TeamDefendFrame`: the room with its members, and their plans, each in an area of the map.
#include <array>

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

// The map of the room; null before it is open.
TeamScene* map() { return SceneManager::GetInstance()->FindScene<TeamScene>(SceneKind::TeamRoom); }
std::string pathOf(int seat) { return formatText("RoomCanvas.PlayerCanvas.Player_%d", seat); }

// Creates a building of a member's plan; null if its kind is unknown.
Building* makeBuilding(const TeamDefendBuilding& plan, size_t index) {
    const TeamDefendBuilding::House& house = plan.houses[index];
    auto* building =
        static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, house.kind));
    if (!building) return nullptr;
    building->SetID(int(index) + 1);
    building->SetPos(house.x, house.y);
    building->SetLvl(levelIn(plan, house.kind));
    building->SetWorkTime(0);
    return building;
}

// The hero on a porch of a member's plan, and his pet. If no hero is there, `kind` is 0.
HeroSpec heroOn(size_t porch, const TeamDefendPlayerInfo& member) {
    const TeamDefendBuilding::PorchHero& hero = member.layout.porches[porch];
    if (!hero.id) return {};
    HeroSpec spec{.kind = hero.kind, .id = int(porch) + 1, .level = hero.level};
    const TeamDefendPet& pet = member.helpers.pets[porch];
    if (pet.hero == hero.id)
        spec.pet = {.kind = pet.kind, .id = pet.kind, .level = pet.level, .skillExp = pet.skillExp};
    return spec;
}

// Draws a hero or pet on a porch.
void post(int area, Hero* hero, const Building& porch) {
    ActionPlayer* actions = ActionPlayer::GetInstance();
    const bool glows = !hero->pet;
    INode* figure = porch.GetNode() ? actions->GetHeroNode(hero, glows) : nullptr;
    if (!figure) return;
    const T_HeroInfo& row = *hero->GetHeroInfo();
    actions->RegisterRole(figure);
    actions->PlayAction(figure, ActionStand, 0);
    figure->setPosition(ActionPlayer::GetNodeCenteerPosition(porch.GetNode(), *map()->GetMapLayer()));
    map()->AddNode(area, figure, hero, row.Move_Type, float(row.Move_Speed));
}

}  // namespace

void TeamDefendFrame::initRoom() {
    onClick("RoomCanvas.BottomCanvs.BeginBattleCanvs", [] { RequestTeamDefendRoomReady(); });
    onClick("RoomCanvas.BtnCanvas.BtnRotate", [this] { rooms().turnOwn(); });
    onClick("RoomCanvas.BtnCanvas.BtnChange", [this] { rooms().changePlan(); });
    for (int seat = 0; seat < TeamSeats::Count; ++seat) {
        onClick(pathOf(seat) + ".CanvasHead", [=, this] { headTapped(rooms().seats()[seat]); });
        onClick(pathOf(seat) + ".CanvasBattePower.ImgClose",
                [=, this] { RequestTeamDefendKickPlayer(rooms().seats()[seat]); });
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
    for (int area = 0; map() && area < TeamDefend::Areas; ++area)
        map()->SetAreaEnabled(area, stage && stage->positions.contains(area));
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

void TeamDefendFrame::removeDrawn(int64_t userId) {
    const auto drawn = m_drawn.extract(userId);
    if (!drawn) return;
    if (map()) map()->RemoveArea(drawn.mapped().area);
    for (GameObject* object : drawn.mapped().objects) GameObjectManager::Instance()->DestoryObject(object);
}

void TeamDefendFrame::forgetDrawn() {
    while (!m_drawn.empty()) removeDrawn(m_drawn.begin()->first);
    m_selected = 0;
}

// Draws a hero and his pet.
void TeamDefendFrame::drawHero(Drawn& drawn, const Building& porch, const HeroSpec& spec) {
    Hero* hero = spec.kind ? spec.make() : nullptr;
    if (!hero) return;
    for (Hero* figure : {hero, hero->companion}) {
        if (!figure) continue;
        drawn.objects.push_back(figure);
        post(drawn.area, figure, porch);
    }
}

void TeamDefendFrame::DrawMember(int64_t userId) {
    removeDrawn(userId);
    const TeamDefendPlayerInfo* member = rooms().member(userId);
    if (!IsRoomShown() || !member || !map()) return;
    Drawn& drawn = m_drawn[userId];
    drawn.area = member->area;
    const TeamDefendBuilding& plan = member->layout;
    // The plan lists heroes and crews in the order of their porches and towers. So buildings that don't fit
    // on the map are counted, too.
    size_t porches = 0, towers = 0;
    const size_t count = Message::entries(plan.houses, plan.count).size();
    for (size_t i = 0; i < count; ++i) {
        Building* building = makeBuilding(plan, i);
        if (!building) continue;
        const bool fits = map()->AddBuilding(member->area, building);
        if (fits) drawn.objects.push_back(building);
        if (building->isA(HouseKind::HeroPorch) && porches < std::size(plan.porches)) {
            const size_t porch = porches++;
            if (fits) drawHero(drawn, *building, heroOn(porch, *member));
        } else if (building->takesCrew() && towers < std::size(plan.towers)) {
            const TeamDefendBuilding::Crew& crew = plan.towers[towers++];
            if (fits) map()->SetAdvancedStatus(building, std::to_array(crew.levels));
        }
        if (!fits) GameObjectManager::Instance()->DestoryObject(building);
    }
    if (plan.rotation) map()->RotateArea(member->area, plan.rotation);
    if (userId == ownId()) select(userId);
}

bool TeamDefendFrame::CheckSetPos(int area) {
    const T_TeamDefendInfo* stage = rooms().stage();
    return IsRoomShown() && stage && stage->positions.contains(area);
}

void TeamDefendFrame::SelectRoomPos(int area) {
    if (const TeamDefendPlayerInfo* member = rooms().memberAt(area))
        select(member->userId);
    else
        RequestTeamDefendChangePosition(uint8_t(area));
}

// --- The members' heads

void TeamDefendFrame::select(int64_t userId) {
    m_selected = userId;
    const TeamDefendPlayerInfo* member = rooms().member(userId);
    if (map()) map()->SetSelectedArea(member ? member->area : TeamScene::NoPlace);
    for (int seat = 0; seat < TeamSeats::Count; ++seat)
        show(pathOf(seat) + ".CanvasHead.ImgHeadSel", userId && rooms().seats()[seat] == userId);
}

// A tap on the highlighted head hides or shows the battle power of all members.
void TeamDefendFrame::headTapped(int64_t userId) {
    if (m_selected == userId) m_showsPower = !m_showsPower;
    select(userId);
    showHeads();
}

void TeamDefendFrame::showHeads() {
    if (!rooms().member(ownId())) return;
    for (int seat = 0; seat < TeamSeats::Count; ++seat) {
        auto* head = get<D_Canvas>(pathOf(seat));
        const TeamDefendPlayerInfo* member = rooms().member(rooms().seats()[seat]);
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
        head->Show("CanvasBattePower.ImgClose", rooms().isLeader() && member->userId != ownId());
    }
}

void TeamDefendFrame::Invite(int64_t userId) {
    RequestTeamDefendInviteFriend(userId, uint32_t(rooms().GetTeamDefendPowerByUserId(ownId())));
}
