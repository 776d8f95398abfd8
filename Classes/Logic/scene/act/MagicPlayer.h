// Shows the spells that the player casts in a battle, such as clouds that stay, peas that rain, and a kettle
// that rolls along a path drawn with a finger.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "Classes/Logic/Object/INode.h"

class Magic;
class NormalMap;
class PathRender;

class MagicPlayer : public engine::Ref {
public:
    static MagicPlayer* GetInstance();
    void preload(int spell, int level) const;  // preloads its pictures before a battle

    // --- Casting a spell at a point of the map
    void AddMagic(int spell, int level, engine::Point at);
    // In a replay, the first function shows how the spell is cast, and the second, called later, adds the
    // spell itself. It has no effect of its own on the battle.
    void AddMagicForReplay(int spell, int level, engine::Point at);
    INode* AddMagicNodeForReplay(int spell, int level, engine::Point at);

    // --- Steering. Adds a point to the path of a spell that walks; others fly there in `seconds`
    void MoveMagicNode(INode* node, float seconds, engine::Point to);
    // Touching a spell that walks begins to draw its path.
    bool OnTouchDown(int x, int y);
    // The tilt of the device, from -1 to 1.
    void OnAccelerateEvent(float x, float y);

    // Whether a spell is active that ends within three minutes.
    bool IsPlaying() const;
    void Clear();

    // Called for the battle and its screen.
    struct Listeners {
        std::function<void(int spell, int level, engine::Point at)> falls;
        std::function<void(int spell, int level)> begins;
        std::function<void(INode*node, int skill)> lands, ends;
        std::function<void()> allOver;
    };
    static inline Listeners listeners;

private:
    enum Type { Flyer = 1, Walker = 2, Rain = 3, Still = 4, Troop = 5 };
    enum SoundMode { SoundOfDrops = 2, SoundLasts = 3 };
    struct MagicInfo {
        int spell = 0, level = 0, skill = 0;
        int type = 0, node = 0, nodeLevel = 0, scale = 0, layer = 0;
        bool visible = false;
        float duration = 0;  // in seconds; 0: no limit
        int castList = 0, sceneEffect = 0;
        int sound = 0, soundMode = 0;
        std::array<float, 20> p{};
    };
    struct Running {
        const MagicInfo* info;
        engine::Ptr<INode> node;
        Magic* object;
        float elapsed = 0, timer = 0;
        engine::Point velocity;
        engine::Size bounds;  // size of the map
        std::vector<engine::Weak<INode>> companions;
        int loop = -1;  // handle of a repeated sound; -1: none
        bool over = false;
    };
    using Spell = std::shared_ptr<Running>;

    MagicPlayer();
    const MagicInfo* find(int spell, int level) const;
    INode* _AddMagic(const MagicInfo& info, engine::Point at);
    void begin(Running& spell, NormalMap& map, engine::Point at);
    INode* addCompanion(Running& spell, NormalMap& map, int node, int level, engine::Point at, int layer);
    void end(Running& spell);

    void OnFrame(float dt);
    void step(Running& spell, NormalMap& map, float dt);
    bool MoveFlyer(Running& spell, NormalMap& map, float dt);
    void CreatType3Node(const Running& spell, NormalMap& map);
    bool OnType3MoveEnd(const MagicInfo& info, INode* node);
    static void setPace(const MagicInfo& info, INode* node, float pull);

    bool runs(std::initializer_list<Type> types) const;
    void updateSteering();
    void OnRenderMove(engine::Point window);
    void OnRenderMoveEnd();

    std::map<int, MagicInfo> m_spells;
    std::vector<Spell> m_running;
    bool m_replay = false;
    engine::Weak<INode> m_selected;  // the spell whose path is being drawn
    engine::Ptr<PathRender> m_render;
};
