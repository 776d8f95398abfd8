// Shows the spells that the player drops on a battle: clouds that stay, peas that rain, a kettle that rolls
// where a finger leads it.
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
    void preload(int spell, int level) const;  // its pictures, before a battle begins

    // --- A spell falls at a point of the map
    void AddMagic(int spell, int level, engine::Point at);
    // A recorded battle shows first the fall and later the spell itself, which then does nothing of its own.
    void AddMagicForReplay(int spell, int level, engine::Point at);
    INode* AddMagicNodeForReplay(int spell, int level, engine::Point at);

    // --- Steering. Walkers get one more point to walk to, others fly there in so many seconds.
    void MoveMagicNode(INode* node, float seconds, engine::Point to);
    // Whoever touches a walker begins to draw its way.
    bool OnTouchDown(int x, int y);
    // How the device is held, from -1 to 1.
    void OnAccelerateEvent(float x, float y);

    // Something is under way that ends within three minutes.
    bool IsPlaying() const;
    void Clear();

    // The battle and its screen hear of them, and may say so before the tables are there.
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
        float duration = 0;  // seconds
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
        engine::Size bounds;  // the map's
        std::vector<engine::Weak<INode>> companions;
        int loop = -1;  // handle of a sound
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
    engine::Weak<INode> m_selected;  // whose way is drawn
    engine::Ptr<PathRender> m_render;
};
