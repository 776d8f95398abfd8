// Short animations on screens: glows, trails and flying things, each under a handle by which its screen can
// stop, change and move it.
#pragma once

#include <array>
#include <functional>
#include <map>

#include "Classes/Logic/Object/INode.h"

// What more there is to say about an effect.
struct EffectOptions {
    engine::Node* holder = nullptr;  // gets it instead of the parent, whose outline it still follows
    engine::Node* anchor = nullptr;  // in whose middle it stands, or to which it flies
    int status = 0;
    bool onMap = false;  // which grows by itself: the effect isn't fitted to the window
};

class DataFile;

class UIEffectPlayer : public engine::Ref {
public:
    static UIEffectPlayer* GetInstance();
    // Plays what is described there; the game's own effects stand in "xml/act/UIEffect.xml".
    explicit UIEffectPlayer(const DataFile* effects);

    using Ended = std::function<void(int handle)>;
    // A handle; -1 for an effect that there isn't, which never reports its end.
    int PlayEffect(int effect, engine::Node* parent, const Ended& ended = {},
                   const EffectOptions& around = {});
    // Quietly: without reporting the end. Nothing happens for a handle that isn't running.
    void StopEffect(int handle, bool quiet = false);
    // Called with the number of every effect that was asked for in vain. Tests of screens listen here.
    static inline std::function<void(int effect)> missing;
    bool IsPlaying(int handle) const { return m_running.contains(handle); }

    // --- Changes to a running one
    void ChageEffectStatus(int handle, int status, const std::function<void()>& played = {});
    // Another node in the place of one of its parts.
    void ChangeTexture(int handle, int part, int node, int status);
    void AddTexture(int handle, engine::Node* node, float scale);
    void AddTexture(int handle, const std::string& file, float scale);

    // --- Motions
    // From point to point of the parent; the last trail flashes when it arrives. It stays there until it is
    // stopped.
    int MoveEffect(int effect, engine::Point from, engine::Point to, engine::Node* parent);
    // Turns its parts round its middle. With a radial change they come nearer above and below it. False while
    // it turns already.
    bool RotateEffect(int handle, float degrees, float seconds, const Ended& ended = {}, float radial = 0);
    // Its parts move on by so many places, each group in a ring: tags 100 to 199 are one group. Negative
    // steps go back. False while they move already.
    bool ExchangeLocation(int handle, int steps, float seconds, const Ended& ended = {});

private:
    enum Type {
        Orbits = 1,
        PlaysOnce = 2,
        RunsInCircle = 3,
        RunsInRectangle = 4,
        Crosses = 5,
        PlaysByPlayer = 6,  // its frames are shown from here
        Plays = 7,
        PlaysAlone = 8,  // without a map
        PlaysOnceAlone = 9,
        RunsCornerToCorner = 10,
        Flies = 11,
    };
    struct UIEffectData {
        int type = 0;
        float width = 0, height = 0;  // of the window that it was made for; 0: any
        std::array<float, 25> p{};
    };
    struct RunningData {
        const UIEffectData* effect;
        engine::Weak<INode> node;
        engine::Ptr<engine::Ref> orbit;  // stops when it is let go
    };
    struct EffectCallbackInfo {
        Ended ended;
        std::function<void()> played;
        float countdown = -1;  // seconds; -1: it waits for the effect's end
        bool stops = false;
    };
    struct RotationInfo {
        float speed, left, radial;  // radians a second, seconds
        Ended ended;
    };
    struct ExchangeLocationInfo {
        struct Way {
            engine::Point left, speed;
        };
        std::map<int, Way> ways;  // by tag
        float secondsEach;
        int steps, direction;
        Ended ended;
    };

    const UIEffectData* find(int effect) const;
    INode* nodeOf(int handle) const;
    float scaleFor(const UIEffectData& effect) const;
    INode* start(int handle, const UIEffectData& effect, engine::Node* parent, const EffectOptions& around);
    INode* play(int handle, const UIEffectData& effect, engine::Node* parent, const EffectOptions& around);
    INode* runAround(const UIEffectData& effect, engine::Node* parent, const EffectOptions& around);
    INode* sendAcross(const UIEffectData& effect, engine::Node* parent, const EffectOptions& around);
    INode* fly(const UIEffectData& effect, engine::Node* parent, const EffectOptions& around);

    NodeEvent endOf(int handle);
    void removeAfter(int handle, INode* node, float seconds);
    void OnActionEnd(int handle, bool quiet);
    void finish(int handle, bool quiet);
    void fire(int handle);

    // UIEffectMotions.cpp
    void OnMoveActionEnd();
    void needFrames();
    void OnFrame(float dt);
    int countDown(float dt);
    int OnFrame_Rotation(float dt);
    int OnFrame_ExchangeLocation(float dt);

    std::map<int, UIEffectData> m_effects;
    std::map<int, RunningData> m_running;  // by handle, like the next ones
    std::map<int, EffectCallbackInfo> m_callbacks;
    std::map<int, RotationInfo> m_rotations;
    std::map<int, ExchangeLocationInfo> m_exchanges;
    int m_handles = 0, m_last = -1;

    // The last thing that ran around a control, for the flash at a flight's end.
    engine::Weak<engine::Node> m_trailHolder, m_flash;
    engine::Point m_trailMiddle;
    engine::Size m_trailSize;
};
