#include "Classes/Logic/HomeLayout/EditPlayer.h"

#include <algorithm>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/CloudData/CloudDataManager.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/EditScene.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/actions/Actions.h"

namespace {

// The last layout that was sent to the server. Its answer may arrive after the editor was closed.
PerAccount<BuildingLayout> sent;

// Obstacles such as boulders can't be moved.
bool isWild(const Building& building) { return building.isA(HouseType::Wild); }

// Whether a building takes the position that a layout has for `kind`. A tower may have changed into another
// kind of tower since.
bool takesPlaceOf(const Building& building, int kind) {
    const auto isTower = [](const T_BuildInfo* row) {  // only those with a crew have a `towerKind`
        return row && (kindOf(*row) == HouseKind::SlingerTower || towerKind(kindOf(*row)) >= 0);
    };
    return building.GetBaseID() == kind ||
           (isTower(building.GetBuildInfo()) && isTower(buildingTables().GetBuildInfo(uint16_t(kind))));
}

}  // namespace

EditPlayer* GetEditPlayer() { return EditPlayer::Instance(); }

EditPlayer* EditPlayer::Instance() {
    static auto* player = new EditPlayer;
    return player;
}

EditPlayer::EditPlayer() : PlayerBase(OwnerKind::Edit) {}

EditScene* EditPlayer::scene() const {
    return SceneManager::GetInstance()->FindScene<EditScene>(SceneKind::LayoutEdit);
}

// --- Opening and closing

void EditPlayer::CreateEditMap() {
    SceneManager* scenes = SceneManager::GetInstance();
    SelfScene* home = scenes->GetSelfScene();
    ResetAll();
    scenes->GetScene(SceneKind::LayoutEdit, home->GetMapId());
    home->NodeMoveEnd();
    copyHome();
    opening();
    SaveHomeLayout(GetHomeLayoutIndex());
    storeMisplaced();
    GameLogic::Instance()->SetGameState(StateLayoutEdit);
    opened();
}

void EditPlayer::copyHome() {
    Player* player = GetMainPlayer();
    SetUserId(player->GetUserId());
    SetName(player->GetName());
    SetCredit(player->GetCredit());
    SetMoney(player->GetMoney());
    SetCrystal(player->GetCrystal());
    constexpr bool addToScene = true;
    for (auto [id, original] : player->GetBuildingList()) {
        Building* copy = copyOf(*original);
        if (!copy) continue;
        if (isWild(*original)) {  // the player may have begun to remove it
            copy->SetLvl(original->GetLvl());
            copy->SetWorkTime(int32_t(original->GetWorkTime()));
        }
        copy->SetBuildSkinLvlInfo(player->buildingSkins.GetBuildSkinBindInfo(original->GetBaseID()));
        if (!_addBuilding(copy, addToScene)) GameObjectManager::Instance()->DestoryObject(copy);
    }
}

void EditPlayer::ExitEditMode() {
    if (m_leaving && IsWaiting()) return;
    // If the last attempt to leave got no answer, the player is asked at once, and needn't wait again.
    const bool gotNoAnswer = m_leaving;
    m_leaving = !gotNoAnswer && SaveCurHomeLayout();
    if (!m_leaving) Alerts::ask(AlertLeaveLayout);
}

void EditPlayer::DoExitEditMode() {
    UpdateSelfScene();
    closed();
    ResetAll();
    GameLogic::Instance()->SetGameState(StateMainCity);
}

void EditPlayer::ResetAll() {
    m_store.clear();
    m_removing = m_modified = m_leaving = false;
    m_saving.release();
    m_applied.clear();
    SceneManager::GetInstance()->DeleteScene(SceneKind::LayoutEdit);
    PlayerBase::ResetAll();
}

void EditPlayer::UpdateSelfScene() {
    const BuildingLayout places = std::exchange(m_applied, {});
    if (places.empty()) return;
    Player* player = GetMainPlayer();
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    // First takes all buildings off the map, so that none of them is in another's way.
    for (auto [id, building] : player->GetBuildingList())
        if (!isWild(*building)) home->RemoveBuilding(building);
    for (auto [id, building] : player->GetBuildingList()) {
        if (isWild(*building)) continue;
        if (auto place = places.find(id); place != places.end())
            building->SetPos(uint16_t(place->second.x), uint16_t(place->second.y));
        player->showBuilding(building);
    }
    player->UpdateConsortiaBuilding();
}

// --- Layouts

int EditPlayer::GetHomeLayoutIndex() const { return UserLocalData::Instance()->GetIndex(LocalHomeLayout); }

void EditPlayer::SetBuildingModifyFlag(bool modified) {
    m_modified = modified;
    planChanged();
}

bool EditPlayer::SaveHomeLayout(int slot) {
    if (slot < 0 || slot >= Layouts) return false;
    BuildingLayout layout;
    for (auto [id, building] : GetBuildingList())
        if (!isWild(*building) && !m_store.contains(*building))
            layout[id] = {
                .key = id, .building = building->GetBaseID(), .x = building->GetX(), .y = building->GetY()};
    UserLocalData* data = UserLocalData::Instance();
    // Empty slots before this one get the same layout, since the list can't have gaps.
    for (int empty = int(data->GetLayoutNum(LocalHomeLayout)); empty < slot; ++empty)
        data->UpdateLayout(LocalHomeLayout, empty, layout);
    if (!data->UpdateLayout(LocalHomeLayout, slot, layout)) return false;
    m_saving.take();
    m_modified = false;
    data->FlushData(LocalHomeLayout);
    return RequestHomeLayout(layout);
}

bool EditPlayer::SaveCurHomeLayout() {
    if (scene()) scene()->NodeMoveEnd();
    const bool saved = SaveHomeLayout(GetHomeLayoutIndex());
    SetBuildingModifyFlag(!saved);
    return saved;
}

bool EditPlayer::RequestHomeLayout(const BuildingLayout& layout) {
    std::vector<const BuildingPosInfo*> kept;  // the buildings that still exist as they were saved
    for (const auto& [id, place] : layout)
        if (const Building* building = GetBuilding(id); building && building->GetBaseID() == place.building)
            kept.push_back(&place);
    if (int(kept.size()) != GetMovableCount()) {
        m_saving.release();  // no request is sent
        return false;
    }
    constexpr size_t most = std::size(MSG_REQUEST_CHANGEBUILDINGPOS{}.buildings);
    // If the last part is full, an empty one follows.
    for (size_t part = 0; part <= kept.size() / most; ++part) {
        auto m = request<MSG_REQUEST_CHANGEBUILDINGPOS>();
        m.userId = GetUserId();
        m.part = uint8_t(part + 1);
        m.parts = uint8_t((kept.size() + most - 1) / most);  // doesn't count an empty last part
        for (size_t i = part * most; i < std::min((part + 1) * most, kept.size()); ++i)
            m.buildings[m.count++] = {
                .building = uint16_t(kept[i]->key), .x = uint8_t(kept[i]->x), .y = uint8_t(kept[i]->y)};
        send(m);
    }
    *sent = layout;
    return true;
}

void EditPlayer::Server_RespChangeBuildingPos(const MSG_RESP_CHANGEBUILDINGPOS& message) {
    m_saving.release();
    const bool edits = GameLogic::Instance()->GetState() == StateLayoutEdit;
    const bool leaves = std::exchange(m_leaving, false);
    if (message.error) {
        if (edits) say(Texts::PlanRefused);
        return;
    }
    // The answer to an earlier request may already have applied the layout.
    if (!sent->empty()) m_applied = std::exchange(*sent, {});
    if (!edits) return UpdateSelfScene();
    if (leaves) DoExitEditMode();
}

bool EditPlayer::LoadHomeLayout(int slot) {
    const BuildingLayout* layout = UserLocalData::Instance()->GetLayout(LocalHomeLayout, slot);
    if (!scene()) return false;  // the editor's map was deleted
    scene()->NodeMoveEnd();
    m_modified = false;
    if (!layout) return false;
    m_store.clear();
    for (auto [id, building] : GetBuildingList())
        if (!isWild(*building)) scene()->RemoveBuilding(building);
    for (auto [id, building] : GetBuildingList()) {
        if (isWild(*building)) continue;
        const auto place = layout->find(id);
        if (place != layout->end() && takesPlaceOf(*building, place->second.building) &&
            place->second.x > 0 && place->second.y > 0) {
            building->SetPos(uint16_t(place->second.x), uint16_t(place->second.y));
            if (scene()->AddBuilding(building)) continue;
        }
        store(building);
    }
    scene()->takeMisplaced();  // forgets them, as they are already in the store
    PickUpGameObject(nullptr);
    planChanged();
    return true;
}

bool EditPlayer::SwitchToHomeLayout(int slot) {
    if (slot < 0 || slot >= Layouts) return false;
    UserLocalData* data = UserLocalData::Instance();
    if (!data->GetLayout(LocalHomeLayout, slot)) SaveHomeLayout(slot);
    if (!LoadHomeLayout(slot)) return false;
    data->SetIndex(LocalHomeLayout, slot);
    data->FlushData(LocalHomeLayout);
    planChanged();
    return true;
}

// --- The store

void EditPlayer::store(Building* building) {
    m_store.put(building);
    m_modified = true;
}

void EditPlayer::moveToStore(Building* building) {
    if (isWild(*building) || m_store.contains(*building)) return;
    scene()->RemoveBuilding(building);
    store(building);
}

void EditPlayer::storeMisplaced() {
    if (!scene()) return;
    for (int32_t id : scene()->takeMisplaced())
        if (Building* building = GetBuilding(id)) store(building);
}

int EditPlayer::GetMovableCount() const {
    return int(
        std::ranges::count_if(GetBuildingList(), [](const auto& entry) { return !isWild(*entry.second); }));
}

void EditPlayer::choose(int key) {
    m_store.choose(key);
    if (key) m_removing = false;
    planChanged();
}

void EditPlayer::SetRemoving(bool removes) {
    if (!scene()) return;  // the editor's map was deleted
    m_removing = removes;
    if (removes) m_store.choose(0);
    scene()->NodeMoveEnd();
    PickUpGameObject(nullptr);
    planChanged();
}

bool EditPlayer::placeChosen(int column, int row) {
    const BuildingNode* group = chosen();
    if (!group) return false;
    Building* building = group->buildings.begin()->second;
    m_store.take(*building);
    m_modified = true;
    scene()->TestAddNode(building, column, row);
    planChanged();
    return true;
}

void EditPlayer::RemoveBuilding(Building* building) {
    std::vector<Building*> all = scene()->GetWallArray();  // the selected line of walls
    if (std::ranges::find(all, building) == all.end()) all = {building};
    scene()->NodeMoveEnd();
    for (Building* each : all) moveToStore(each);
    if (all.size() > 1) m_store.sort();
    PickUpGameObject(nullptr);
    planChanged();
}

void EditPlayer::RemoveAllBuilding() {
    if (!scene()) return;
    scene()->NodeMoveEnd();
    for (auto [id, building] : GetBuildingList()) moveToStore(building);
    m_store.sort();
    m_store.choose(0);
    PickUpGameObject(nullptr);
    planChanged();
}

void EditPlayer::wallsLaid(const std::vector<Building*>& walls) {
    for (Building* wall : walls) m_store.take(*wall);
    SetBuildingModifyFlag(true);
}

// --- Overridden functions of `PlayerBase`, and messages

void EditPlayer::MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) {
    if (object->GetX() == x && object->GetY() == y) return;
    object->SetPos(x, y);
    SetBuildingModifyFlag(true);
}

void EditPlayer::PickUpGameObject(GameObject* object, bool wholeRow) {
    PlayerBase::PickUpGameObject(object, wholeRow);
    choiceChanged(true);
}

void EditPlayer::update(float seconds) {
    for (auto [id, building] : GetBuildingList()) {
        building->Update(seconds);
        if (isWild(*building) && scene()) scene()->UpdateBuildingProgress(building);
    }
}

void EditPlayer::Server_RespDelBuilding(int32_t id, int32_t seconds) {
    Building* building = GetBuilding(id);
    if (!building || !scene()) return;
    building->SetWorkTime(seconds);
    if (seconds <= 0) {
        if (GetPickedObject() == building) PickUpGameObject(nullptr);
        scene()->RemoveBuilding(building);
        _removeBuilding(id);
    }
    choiceChanged(false);
}

void EditPlayer::Server_RespDelBuildingCompleted(int32_t id, int32_t amount) {
    const Building* building = GetBuilding(id);
    INode* node = building ? building->GetNode() : nullptr;
    if (!node || amount <= 0) return Server_RespDelBuilding(id, 0);
    // The obstacle disappears once the player has seen the amount.
    constexpr float seconds = 1;
    NodeTips::showFound(node, amount);
    const auto remove = [this, id](engine::Node*) { Server_RespDelBuilding(id, 0); };
    node->run(engine::Sequence::create(engine::Delay::create(seconds),
                                       engine::Call::create(engine::bind(node, remove))));
}

void InstallHomeLayout() {
    EditPlayer* editor = GetEditPlayer();
    Owners::on(OwnerKind::Edit, editor);
    SceneHub::get().homeLayouts = editor;
    Messages::on(*editor, &EditPlayer::Server_RespChangeBuildingPos);
    Alerts::ok(AlertLeaveLayout, [=](const AlertArgs&) { editor->DoExitEditMode(); });
    Alerts::ok(AlertStoreAllHouses, [=](const AlertArgs&) { editor->RemoveAllBuilding(); });
    Alerts::ok(AlertLoadLayout, [=](const AlertArgs&) {
        editor->LoadHomeLayout(editor->GetHomeLayoutIndex());
        editor->SetBuildingModifyFlag(true);
    });
    CloudDataManager::Instance()->beforeUpload = [=] {
        if (GameLogic::Instance()->GetState() == StateLayoutEdit) editor->SaveCurHomeLayout();
    };
    CloudDataManager::Instance()->restored = [=] {
        if (GameLogic::Instance()->GetState() == StateLayoutEdit)
            editor->LoadHomeLayout(editor->GetHomeLayoutIndex());
    };
    // The editor can also be left without `DoExitEditMode`: at a new login the game loads again.
    GameLogic::onSwitch([](const GameStateInfo& from, const GameStateInfo&) {
        if (from.state == StateLayoutEdit) EditPlayer::closed();
    });
}
