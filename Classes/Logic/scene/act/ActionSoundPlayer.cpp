#include "Classes/Logic/scene/act/ActionSoundPlayer.h"

#include <optional>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Platform/device/AudioManager.h"

static constexpr int16_t NoSound = -1;

ActionSoundPlayer* ActionSoundPlayer::GetInstance() {
    static ActionSoundPlayer player;
    return &player;
}

ActionSoundPlayer::ActionSoundPlayer() {
    auto file = Tinyxml_loader::LoadDescription("xml/act/ActionSound.xml");
    for (Row row : Row(file))
        m_sounds[row.i32("NodeId")] = {row.i16("befor_act"), row.i16("after_act"), row.i16("act_result"),
                                       row.i16("dead")};
}

int ActionSoundPlayer::soundOf(const INode* node, ActionSoundType kind) {
    auto known = m_sounds.find(node->GetNodeId());
    if (known != m_sounds.end()) return known->second[kind];
    const auto* object = static_cast<const GameObject*>(node->GetData());
    if (!object) return NoSound;
    const auto found = [&]() -> std::optional<ActionSound> {
        const uint16_t id = object->GetBaseID();
        if (object->GetType() == ObjectSoldier)
            if (const auto* row = soldierTables().GetSoldierInfo(id))
                return ActionSound{NoSound, row->Attack_Sound, row->Hit_Sound, row->Death_Sound};
        if (object->GetType() == ObjectBuilding)
            if (const auto* row = buildingTables().GetBuildInfo(id))
                return ActionSound{NoSound, row->Attack_Sound, row->Hit_Sound, row->Death_Sound};
        if (object->GetType() == ObjectHero)
            if (const auto* row = heroTables().GetHeroInfo(id))
                return ActionSound{NoSound, row->Attack_Sound, NoSound, NoSound};
        return {};
    }();
    return found ? m_sounds.emplace(node->GetNodeId(), *found).first->second[kind] : NoSound;
}

void ActionSoundPlayer::PlayActionSound(const INode* node, ActionSoundType kind) {
    if (int sound = node ? soundOf(node, kind) : 0; sound > 0)
        AudioManager::Instance()->PlayEffect(uint16_t(sound));
}
