#include "Classes/Battle/GameBattles.h"

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneArenaInterface.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/show/BattleShow.h"
#include "Classes/Battle/video/BattleRecorder.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/OwnTable.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/device/StageHub.h"

namespace {

class GameTables final : public BattleTables {
public:
    const ParaManager& damage() const override { return *ParaManager::Instance(); }

    const T_BuildInfo* GetBuildInfo(uint16_t id) const override { return buildingTables().GetBuildInfo(id); }
    const T_BuildLvlInfo* GetBuildLvlInfo(uint16_t id, uint8_t level) const override {
        return buildingTables().GetBuildLvlInfo(id, level);
    }
    const T_SoldierInfo* GetSoldierInfo(uint16_t id) const override {
        return soldierTables().GetSoldierInfo(id);
    }
    const T_SoldierLvlInfo* GetSoldierLvlInfo(uint8_t id, uint8_t level) const override {
        return soldierTables().GetSoldierLvlInfo(id, level);
    }
    const T_HeroInfo* GetHeroInfo(uint16_t id) const override { return heroTables().GetHeroInfo(id); }
    const T_PetInfo* GetPetInfo(uint16_t id) const override { return petTables().GetPetInfo(id); }

    const T_SkillInfo* GetSkillInfo(uint16_t id) const override { return skillTables().GetSkillInfo(id); }
    const T_SkillInfo* GetSkillInfo(uint16_t mark, uint8_t level) const override {
        return skillTables().GetSkillInfo(mark, level);
    }
    const T_SummonInfo* GetSummonInfo(uint16_t id) const override { return skillTables().GetSummonInfo(id); }
    const T_TalentInfo* GetTalentInfo(uint16_t id) const override { return talentTables().GetTalentInfo(id); }
    bool GetBufferAppend(uint8_t kind) const override { return skillTables().GetBufferAppend(kind); }

    const T_InscriptionLvlInfo* GetPosyLevelInfo(uint8_t level) const override {
        return gearTables().GetPosyLevelInfo(level);
    }
    const T_EquipmentLvlInfo* GetConsumeItemInfo(uint16_t id) const override {
        return gearTables().GetConsumeItemInfo(id);
    }
    const HallowEquipment* GetHallowEqptInfo(uint8_t id) const override {
        return heroBonusTables().GetHallowEqptInfo(id);
    }
    const SoulArmsSkillInfo* GetSoulArmsSkillInfo(uint16_t id) const override {
        return soulArmsTables().GetSoulArmsSkillInfo(id);
    }

    uint16_t GetBuildingTotem(uint16_t hero) const override {
        return heroSkinTables().GetBuildingTotem(hero);
    }
    int32_t GetHeroBindBuildingExp(int skillLevel, int level) const override {
        return StaticDB::Instance()->GetHeroBindBuildingExp(skillLevel, level);
    }
    const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfo(uint8_t kind, uint8_t slot,
                                                                    int32_t experience) const override {
        return heroBonusTables().GetBuildingBindHeroLevelInfo(kind, slot, experience);
    }
    const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfoByLevel(uint8_t kind, uint8_t slot,
                                                                           uint8_t level) const override {
        return heroBonusTables().GetBuildingBindHeroLevelInfoByLevel(kind, slot, level);
    }
};

}  // namespace

const BattleTables& gameTables() {
    static GameTables tables;
    return tables;
}

namespace {

// A battle with the game's tables, shown on the map and recorded.
template <class Battle>
struct Shown {
    Battle battle{gameTables(), *AStarWalk::Instance()};
    BattleRecorder recorder{battle};

    Shown() {
        battle.views.add(new BattleShow);
        battle.views.add(&recorder);
    }
    static Shown& get() {
        static auto* shown = new Shown;
        return *shown;
    }
};

OwnTable<ParaManager> ratioTable("qz_data/AttackRatio.xml", [](const Row& root, ParaManager& ratios) {
    for (Row attack : root)
        for (Row defense : attack)
            ratios.setRatio(attack.i32("AttackType"), defense.i32("DefenseType"), defense.f64("Ratio"));
});

}  // namespace

const ParaManager* ParaManager::Instance() { return &*ratioTable; }

SceneBattleProcessor* SceneBattleProcessor::Instance() { return &Shown<SceneBattleProcessor>::get().battle; }

SceneArenaProcessor* SceneArenaProcessor::Instance() { return &Shown<SceneArenaProcessor>::get().battle; }

GameBattlePlayer* GameBattlePlayer::Instance() {
    static auto* player = [] {
        auto* made = new GameBattlePlayer(gameTables());
        made->shows = BattleNodes::showRecorded;
        made->spellFalls = [](const video::Init& spell) {
            MagicPlayer::GetInstance()->AddMagicForReplay(spell.staticId, spell.level,
                                                          {float(spell.x), float(spell.y)});
        };
        made->spellMoves = [](const PlayerSpell& spell) {
            constexpr float seconds = 0.2f;
            MagicPlayer::GetInstance()->MoveMagicNode(spell.node, seconds, {float(spell.x), float(spell.y)});
        };
        made->views.add(new BattleShow);
        return made;
    }();
    return player;
}

static void connectSpells() {
    MagicPlayer::listeners.falls = [](int spell, int level, engine::Point at) {
        Shown<SceneBattleProcessor>::get().recorder.spellFalls(uint16_t(spell), uint8_t(level), {at.x, at.y});
    };
    MagicPlayer::listeners.lands = [](INode* node, int skill) {
        SceneBattleInterface::Instance()->CastMagicFromPlayer(node, uint16_t(skill));
    };
    MagicPlayer::listeners.ends = [](INode* node, int) {
        SceneBattleInterface::Instance()->StopMagicFromPlayer(node);
    };
}

// Taps on the map of a battle send the player's units there.
static void connectMap() {
    SceneHub::get().battlefield = [](NormalMap& map, engine::Point tapped) {
        battle::Point at{tapped.x, tapped.y};
        for (BattleScreen* screen : BattleHub::get().screens)
            if (screen->Deploy(at)) return BattleNodes::showLanding(map, at);
    };
}

// Adds the server's attackers, but drops those that come after their battle.
template <E_Game_State State, class Record>
static void handleAttackers(void (GameInstanceManager::*push)(const Record&)) {
    Messages::on<Record>([push](const Record& m) {
        GameInstanceManager* attackers = GameInstanceManager::Instance();
        if (gameState() == State)
            (attackers->*push)(m);
        else
            attackers->Reset();
    });
}

static void handleMessages() {
    handleAttackers<StateDefence>(&GameInstanceManager::PushGameSoldier);
    handleAttackers<StateDefence>(&GameInstanceManager::PushGameHero);
    handleAttackers<StateDefence>(&GameInstanceManager::PushGamePet);
    handleAttackers<StateHeroInvasion>(&GameInstanceManager::PushInvaders);
    Messages::on(*GetBattleWatchPlayer(), &BattleWatchPlayer::StartChampionshipBattle);
    Messages::on<MSG_RESP_BATTLE_OPERATION>([](auto& m) {
        if (m.target == m.OfBase) SceneBattleInterface::Instance()->SetBattleMode(m);
        if (m.target == m.OfArena) SceneArenaInterface::Instance()->SetBattleMode(m);
    });
    Messages::on<MSG_RESP_BATTLEBASEHERO>(
        [](auto& message) { SceneBattleInterface::Instance()->SetBattleBaseHero(message); });
}

void InstallBattles() {
    auto* bases = SceneBattleProcessor::Instance();
    auto* arena = SceneArenaProcessor::Instance();
    auto* replay = GameBattlePlayer::Instance();
    bases->setOwner(SceneBattleInterface::Instance());
    arena->setOwner(SceneArenaInterface::Instance());

    connectSpells();
    connectMap();

    GameAIManager::Instance()->battles = {
        .start = [](int state) { SceneBattleInterface::Instance()->Start(E_Game_State(state)); },
        .end = [=](int) { bases->EndBattle(); }};

    StageHub& stage = StageHub::get();
    stage.battle(BattleKind::Scene,
                 {.frame = [=] { return int(bases->GetCurrFPS()); }, .step = [=] { bases->Run(); }});
    stage.battle(BattleKind::Arena,
                 {.frame = [=] { return int(arena->GetCurrFPS()); }, .step = [=] { arena->Run(); }});
    stage.battle(BattleKind::Replay,
                 {.frame = [=] { return replay->GetCurrFPS(); }, .step = [=] { replay->GameVideoPlay(); }});
    // A lost connection may end battles early. Without a `reportId` their videos aren't uploaded.
    PlayerHub::onClear([=] {
        replay->Reset();
        BattleHub::get().reportId = 0;
        constexpr bool report = false;
        if (!arena->IsEnd()) arena->EndBattle(report);
    });
    stage.speedUp.listen([](int factor) { ActionPlayer::GetInstance()->SetSpeedUp(factor); });
    stage.everySecond.listen([](float) { VideoFileManager::Instance()->RequestReupload(); });

    handleMessages();
    Owners::on(OwnerKind::Watch, GetBattleWatchPlayer());
}
