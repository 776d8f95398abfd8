// Plays effects of the whole map: it shakes, the edges of the window are covered, a picture fills the window,
// or a unit is thrown off the map.
#pragma once

#include <array>
#include <map>

#include "engine/scene/Node.h"

class INode;

class EffectPlayer : public engine::Ref {
public:
    static EffectPlayer* GetInstance();

    // `effect` is a row of xml/act/effect.xml. `node` is the unit that is thrown off the map; other effects
    // don't need it.
    void Play(INode* node, int effect);
    // Ends an effect that covers the edges. Without this call, the effect stays, and playing it again does
    // nothing.
    void RemoveEffect(int effect);
    void Clear();  // removes all effects that cover the edges

private:
    enum Type : int { ShakeMap = 0, EjectNode = 1, EdgeLayer = 2, FullScene = 3 };
    // A row of effect.xml, whose top explains the values of each type.
    struct EffectInfoList {
        Type type = ShakeMap;
        std::array<float, 15> p{};
    };
    EffectPlayer();
    static bool isPlayable(const EffectInfoList& effect);  // false for effects that would never end
    void Shake(const EffectInfoList& effect);
    void Eject(const EffectInfoList& effect, INode* node);
    // Covers the edges. Returns what was added to the map; null if the picture is missing.
    engine::Node* ShowSceneNode(const EffectInfoList& effect);
    void PlayFullSceneNode(const EffectInfoList& effect);

    std::map<int, EffectInfoList> m_effects;            // by id
    std::map<int, engine::Weak<engine::Node>> m_shown;  // effects that cover the edges, by id
};
