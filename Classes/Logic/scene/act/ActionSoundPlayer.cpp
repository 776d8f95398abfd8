/*
 * Plays the sounds of attacks, hits and deaths, looked up by the id of the unit's node. The rows
 * of an XML file are loaded first and take precedence. For other node ids, the table of the
 * object's type is asked, and what it returns is kept in the same map for later calls.
 */
#include "Classes/Logic/scene/act/ActionSoundPlayer.h"

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Platform/device/AudioManager.h"

static constexpr int16_t NoSound = -1;

ActionSoundPlayer* ActionSoundPlayer::GetInstance() {
    // Built at the first call, which therefore also reads the XML file.
    static ActionSoundPlayer player;
    return &player;
}

ActionSoundPlayer::ActionSoundPlayer() {
    auto file = Tinyxml_loader::LoadDescription("xml/act/ActionSound.xml");
    // The four values must stand in the order of `ActionSoundType`, because `soundOf` uses the
    // kind as index.
    for (Row row : Row(file))
        m_sounds[row.i32("NodeId")] = {row.i16("befor_act"), row.i16("after_act"), row.i16("act_result"),
                                       row.i16("dead")};
}

std::optional<ActionSoundPlayer::ActionSound> ActionSoundPlayer::tableSounds(const GameObject& object) {
    const uint16_t id = object.GetBaseID();
    if (object.GetType() == ObjectSoldier)
        if (const auto* row = soldierTables().GetSoldierInfo(id))
            return ActionSound{NoSound, row->Attack_Sound, row->Hit_Sound, row->Death_Sound};
    if (object.GetType() == ObjectBuilding)
        if (const auto* row = buildingTables().GetBuildInfo(id))
            return ActionSound{NoSound, row->Attack_Sound, row->Hit_Sound, row->Death_Sound};
    // Heroes get only the sound after their strike from their table.
    if (object.GetType() == ObjectHero)
        if (const auto* row = heroTables().GetHeroInfo(id))
            return ActionSound{NoSound, row->Attack_Sound, NoSound, NoSound};
    return {};
}

int ActionSoundPlayer::soundOf(const INode* node, ActionSoundType kind) {
    auto known = m_sounds.find(node->GetNodeId());
    // An XML row counts as a whole: a kind that is silent there isn't looked up in the tables.
    if (known != m_sounds.end()) return known->second[kind];
    const auto* object = static_cast<const GameObject*>(node->GetData());
    const auto found = object ? tableSounds(*object) : std::nullopt;
    // Failures aren't stored, so the next call searches again.
    if (!found) return NoSound;
    m_sounds[node->GetNodeId()] = *found;
    return (*found)[kind];
}

void ActionSoundPlayer::PlayActionSound(const INode* node, ActionSoundType kind) {
    const int sound = node ? soundOf(node, kind) : NoSound;
    // The test must precede the cast, which would turn -1 into 65535.
    if (sound > 0) AudioManager::Instance()->PlayEffect(uint16_t(sound));
}
