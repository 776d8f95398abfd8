// Battles against enemies with buildings: the Fog Road, the camp dungeon, and a team's dungeon.
#include "Classes/Battle/BattleGround.h"
#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "engine/base/FormatText.h"

using battle::Point;

namespace {

SceneBattleInterface& battles() { return *SceneBattleInterface::Instance(); }

// Returns the stage's name, without its grade if it would be too long for an owner's name.
std::string nameOf(const T_DungenInfo& row) {
    const std::string name = row.GetName();
    return name.size() <= PlayerBase::MaxName ? name : GetTextInfo(uint32_t(row.TextID));
}

// The number of a team dungeon's stage, which the player reads in its name: the last digit of its id.
int stageNumber(uint16_t dungeon) { return dungeon % 10; }

}  // namespace

// --- The Fog Road

E_Game_State stateOf(const T_DungenInfo& stage) {
    if (stage.Type < stage.Hard) return StateDungeon;
    return stage.Type < stage.Elite ? StateDungeonHard : StateDungeonElite;
}

void DungePlayer::Server_RespDungenInfo(const MSG_RESP_ECTYPEINFO& message) {
    if (!Battles::answered(BattleDungeon)) return;
    const auto id = uint16_t(message.dungeon);
    const T_DungenInfo* row = dungeonTables().GetDungenInfo(id);
    if (!row) return Battles::giveUp();
    for (const auto& [hero, arms] : m_soulArms)
        if (Hero* wearer = GetHeroById(hero)) wearer->SetSoulArmsInEctype(arms);
    postHeroes([](const Hero& hero, uint16_t site) { battles().PushDungeonHero(hero, site); });
    SetName(nameOf(*row));
    SetUserId(id);
    SetHonorPoint(row->Honor);
    const E_Game_State state = stateOf(*row);
    if (!Battles::begin({state, this})) return;
    GetMainPlayer()->ClearLostSoldier();
    // Harder stages are played in the evening or at night.
    if (state == StateDungeonHard) BattleGround::showEvening();
    if (state == StateDungeonElite) BattleGround::showNight();
}

// --- The camp dungeon (Folk paths on the screen)

void DungePlayer::Server_RespCampDungeonInfo(const MSG_RESP_ECTYPEINFO& message) {
    if (!Battles::answered(BattleCampDungeon)) return;
    const auto id = uint16_t(message.dungeon);
    const T_CampDungeonInfo* row = dungeonTables().GetCampDungeonInfo(id);
    if (!row) return Battles::giveUp();
    SetName(row->GetName());
    SetUserId(id);
    for (auto [hero, record] : GetHeroList()) record->SetProtectorLv(uint8_t(row->MonsterCamp));
    postHeroes([row](const Hero& hero, uint16_t site) {
        battles().PushCampDungeonHero(hero, site, row->UpHp, row->UpAdd);
    });
    battles().PushProtector(GameInstanceManager::GetProtectorData(row->CampType, row->MonsterCamp),
                            CampDefender, NoOwner);
    Battles::begin({StateCampDungeon, this});
}

// --- A team's dungeon: the heroes of all members are on the map from the start

void DungePlayer::Server_RespTeamDungeonInfo(const MSG_RESP_TEAMDUNGEONINFO& m) {
    if (!Battles::answered(BattleTeamDungeon)) return;
    if (m.result) return Battles::giveUp();
    const T_TeamDungeonInfo* row = teamTables().GetTeamDungeonInfo(m.dungeon);
    if (!row) return Battles::giveUp();
    postHeroes([](const Hero& hero, uint16_t site) { battles().PushDefenderHero(hero, site); });
    auto& bosses = BattleHub::get().bosses;
    bosses.clear();
    for (auto [id, hero] : GetHeroList())
        if (row->bosses.contains(hero->GetBaseID()))
            bosses.push_back({.id = int32_t(id), .kind = hero->GetBaseID()});
    SetUserId(m.dungeon);
    SetName(engine::formatText(GetTextInfo(uint32_t(row->NameID)), stageNumber(m.dungeon)));
    SetHonorPoint(0);
    if (!Battles::begin({.state = StateTeamDungeon, .enemy = this, .guarded = false})) return;
    auto* scene = SceneManager::GetInstance()->FindScene<BattleScene>(SceneKind::Battle);
    if (scene) scene->HideDefenseView();
    addAttackers(Message::entries(m.heroes, m.count));
}

void DungePlayer::addAttackers(std::span<const MSG_RESP_TEAMDUNGEONINFO::Attacker> attackers) {
    std::map<int64_t, Heroes> teams;  // by the id of the player who owns the heroes
    for (const auto& entry : attackers) {
        const Point at{float(entry.x), float(entry.y)};
        Hero* hero = attacker(entry);
        INode* node = hero ? BattleNodes::add(*hero, at, randomFacing()) : nullptr;
        if (!node) continue;
        battles().ReSetTeamId(entry.owner);
        battles().TeamDungeonAddAttackerHero(node, hero);
        teams[entry.owner].push_back(hero);
    }
    teamBegins(teams[GetMainPlayer()->GetUserId()]);
    for (const auto& [owner, heroes] : teams) guard(heroes, CampAttacker, owner);
}

Hero* DungePlayer::attacker(const MSG_RESP_TEAMDUNGEONINFO::Attacker& entry) const {
    HeroSpec spec = HeroSpec::of(entry);
    spec.skillExp = uint32_t(entry.skillExp);
    if (const auto skin = m_skins.find(entry.id); skin != m_skins.end()) spec.skin = skin->second.skin;
    if (const auto arms = m_soulArms.find(entry.id); arms != m_soulArms.end()) spec.soulArms = arms->second;
    Hero* hero = spec.makeForBattle();
    if (hero) hero->companion = petOf(entry.id);
    return hero;
}
