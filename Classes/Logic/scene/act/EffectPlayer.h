// Plays effects of the whole map: it shakes, its edges are covered, a picture fills it, or a unit is thrown
// off it.
#pragma once

#include <array>
#include <map>

#include "engine/scene/Node.h"

class INode;

class EffectPlayer : public engine::Ref {
public:
    static EffectPlayer* GetInstance();

    // `node` is the unit that is thrown off the map; other effects don't need it.
    void Play(INode* node, int effect);
    // Ends an effect that covers the edges. While it is shown, playing it again does nothing.
    void RemoveEffect(int effect);
    void Clear();

private:
    enum Type : int { ShakeMap = 0, EjectNode = 1, EdgeLayer = 2, FullScene = 3 };
    // A row of xml/act/effect.xml, whose top explains the values of each type.
    struct EffectInfoList {
        Type type = ShakeMap;
        std::array<float, 15> p{};
    };
    EffectPlayer();
    static bool isPlayable(const EffectInfoList& effect);
    void Shake(const EffectInfoList& effect);
    void Eject(const EffectInfoList& effect, INode* node);
    engine::Node* ShowSceneNode(const EffectInfoList& effect);
    void PlayFullSceneNode(const EffectInfoList& effect);

    std::map<int, EffectInfoList> m_effects;
    std::map<int, engine::Weak<engine::Node>> m_shown;
};
