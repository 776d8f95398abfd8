// Plays animations on screens, such as glows, trails and flying things. Each has a handle by which its
// screen can stop, change and move it.
#pragma once

#include <array>
#include <functional>
#include <map>

#include "Classes/Logic/Object/INode.h"

// Options for playing an effect.
struct EffectOptions {
    // Contains trails, which still follow `parent`'s outline, and things that cross `parent`. Things that fly
    // start from the middle of `holder`.
    engine::Node* holder = nullptr;
    engine::Node* anchor = nullptr;  // the effect is placed in its middle, or flies to it
    int status = 0;
    bool onMap = false;  // maps have their own zoom, so the effect isn't fitted to the window
};

class DataFile;

class UIEffectPlayer : public engine::Ref {
public:
    static UIEffectPlayer* GetInstance();
    // Plays the effects that `effects` describes; the game's are in "xml/act/UIEffect.xml".
    explicit UIEffectPlayer(const DataFile* effects);

    using Ended = std::function<void(int handle)>;
    // Plays an effect on `parent`, and returns its handle. -1 if it can't be played; then `ended` isn't
    // called.
    int PlayEffect(int effect, engine::Node* parent, const Ended& ended = {},
                   const EffectOptions& around = {});
    static constexpr bool Quietly = true;
    // Stops an effect; with `quiet`, `ended` isn't called. Unknown handles are ignored.
    void StopEffect(int handle, bool quiet = false);
    // For tests of screens: called with the id of an effect that doesn't exist.
    static inline std::function<void(int effect)> missing;
    bool IsPlaying(int handle) const { return m_running.contains(handle); }

    // --- Changing a running effect
    // Plays another status of the effect. `played` is called when this status has ended, or when the effect's
    // own seconds are over. It isn't called for some kinds of effects, nor for effects without seconds.
    void ChageEffectStatus(int handle, int status, const std::function<void()>& played = {});
    // Replaces one of its parts by another node.
    void ChangeTexture(int handle, int part, int node, int status);
    // Add a picture to an effect, a little above its middle.
    void AddTexture(int handle, engine::Node* node, float scale);
    void AddTexture(int handle, const std::string& file, float scale);

    // --- Motions
    // Moves an effect from one point of the parent to another. It stays there until it is stopped. When it
    // arrives, the control with the last trail flashes.
    int MoveEffect(int effect, engine::Point from, engine::Point to, engine::Node* parent);
    // Turns its parts around its middle. With `radial` they come nearer to the middle above and below it.
    // False if that isn't possible, as when they are already turning.
    bool RotateEffect(int handle, float degrees, float seconds, const Ended& ended = {}, float radial = 0);
    // Moves each part to the position of another one, `steps` further in its group; negative steps go back.
    // Parts with tags 100 to 199 are one group. False if that isn't possible, as when they are already
    // moving.
    bool ExchangeLocation(int handle, int steps, float seconds, const Ended& ended = {});

private:
    enum Type : int {
        Orbits = 1,
        PlaysOnce = 2,
        RunsInCircle = 3,
        RunsInRectangle = 4,
        Crosses = 5,
        PlaysByPlayer = 6,  // `OnFrame` updates its animation
        Plays = 7,
        PlaysAlone = 8,  // updates itself, without a map
        PlaysOnceAlone = 9,
        RunsCornerToCorner = 10,
        Flies = 11,
    };
    struct UIEffectData {
        Type type{};
        float width = 0, height = 0;  // size of the window for which it was made; 0: any
        std::array<float, 25> p{};  // the effect's values, which are listed at the top of UIEffectPlayer.cpp
        // The first value is the effect's node, for all types.
        int node() const { return int(p[0]); }
    };
    struct RunningData {
        const UIEffectData* effect;
        engine::Weak<INode> node;
        engine::Ptr<engine::Ref> orbit;  // stops when it is released
    };
    struct EffectCallbackInfo {
        Ended ended;
        std::function<void()> played;
        float countdown = -1;  // seconds; -1: until the effect's end
        bool stops = false;    // whether the effect stops when `countdown` is over
    };
    struct RotationInfo {
        // `speed`: radians a second. `left`: seconds until the end. `radial`: as in `RotateEffect`.
        float speed, left, radial;
        Ended ended;
    };
    struct ExchangeLocationInfo {
        struct Way {
            engine::Point left, speed;  // `left`: the way to the next position; `speed`: the way per second
        };
        std::map<int, Way> ways;  // how each part moves, by the part's tag
        float secondsEach;        // seconds that one step takes
        int steps, direction;     // `steps`: steps left, with the present one; `direction`: 1, or -1 for back
        Ended ended;
    };

    static constexpr float UsualSpeed = 1;  // speed factor for `INode::MoveTo`
    const UIEffectData* find(int effect) const;
    INode* nodeOf(int handle) const;
    float scaleFor(const UIEffectData& effect) const;
    INode* start(int handle, const UIEffectData& effect, engine::Node* parent, const EffectOptions& around);
    INode* play(int handle, const UIEffectData& effect, engine::Node* parent, const EffectOptions& around);
    INode* runAround(const UIEffectData& effect, engine::Node* parent, const EffectOptions& around);
    INode* sendAcross(const UIEffectData& effect, engine::Node* parent, const EffectOptions& around);
    INode* fly(const UIEffectData& effect, engine::Node* parent, const EffectOptions& around);

    // Returns the function that a node has to call when it has played to its end or arrived.
    NodeEvent endOf(int handle);
    void removeAfter(int handle, INode* node, float seconds);
    void OnActionEnd(int handle, bool quiet);
    void finish(int handle, bool quiet);  // removes a running effect
    void fire(int handle);                // calls the effect's `ended` or `played`, and clears both

    // These functions are in UIEffectMotions.cpp. Those that return a number return how many effects they
    // have updated.
    void OnMoveActionEnd();
    void needFrames();  // has `OnFrame` called each frame while there is something to do
    void OnFrame(float dt);
    int countDown(float dt);
    int OnFrame_Rotation(float dt);
    int OnFrame_ExchangeLocation(float dt);

    std::map<int, UIEffectData> m_effects;
    std::map<int, RunningData> m_running;  // by handle, as are the next three maps
    std::map<int, EffectCallbackInfo> m_callbacks;
    std::map<int, RotationInfo> m_rotations;
    std::map<int, ExchangeLocationInfo> m_exchanges;
    int m_lastHandle = 0;   // the highest handle so far
    int m_lastPlayed = -1;  // handle of the effect that `PlayEffect` has started last

    // The last trail around a control, for the flash when `MoveEffect` arrives.
    engine::Weak<engine::Node> m_trailHolder, m_flash;
    engine::Point m_trailMiddle;
    engine::Size m_trailSize;
};
