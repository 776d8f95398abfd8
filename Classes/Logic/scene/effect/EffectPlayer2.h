// Plays effects that scripts describe: pictures, and steps that move, scale, fade or shake a node over time.
// A script can have several versions of an effect, its settings. They are chosen by a number.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/render/Sprite.h"
#include "engine/render/SpriteBatch.h"
#include "engine/scene/Node.h"

// One picture of an effect, or a series of numbered ones.
struct EP_TextureInfo {
    enum Type : int16_t { OnePicture = 0, NumberedPictures = 1 };
    int16_t type = OnePicture;
    std::string file;  // file name; for numbered pictures, with `%d` in place of the number
    std::vector<engine::Ptr<engine::Texture>> textures;  // loaded when they are first shown
};

// A step of an effect.
struct EP_Settings {
    int16_t kind = 0;  // a `Kind` of EffectSteps.cpp, which also lists the parameters
    float start = 0;   // seconds from the effect's beginning
    std::vector<float> parameters;
};

struct EP_SettingsList {  // one of a script's settings
    std::vector<EP_TextureInfo> textures;
    std::vector<EP_Settings> steps;
};

// A step that takes time.
struct IEffect {
    virtual ~IEffect() = default;
    virtual bool update(float dt, engine::Node& node) = 0;  // true when it is finished
};

// --- Steps: EffectSteps.cpp

// Checks a step after it was read, and multiplies its lengths by `scale`. False for a step that can't be
// played.
bool prepareEffectStep(EP_Settings& step, float scale);
// Starts a step. Null if it is already finished.
std::unique_ptr<IEffect> startEffectStep(engine::Node& node, const EP_Settings& step);

// --- Effects

class EffectPlayer2 : public engine::Ref {
public:
    // Called when an effect has ended by itself; not when it was stopped, nor for an effect that takes no
    // time. The number is 0.
    using Ended = engine::Callback<void(int, engine::Node*)>;
    static EffectPlayer2* GetInstance();

    // Plays an effect on an existing node, and returns the node. If the node already has an effect, nothing
    // happens. With `attach` the effect pauses when the node leaves the scene, and ends when the node is
    // deleted.
    engine::Node* Play(engine::Node* node, int effect, int settings, const Ended& ended = {},
                       bool attach = false);
    // Plays an effect on a new node with the effect's own pictures; null if it has none.
    engine::Node* Play(int effect, int settings, const Ended& ended = {}, bool attach = false);
    // Do nothing for a node without an effect.
    void Stop(engine::Node* node);
    void Pause(engine::Node* node);
    void Resume(engine::Node* node);
    bool IsPlaying(const engine::Node* node) const;  // also true while the effect is paused
    void PauseAll() { m_allPaused = true; }
    void ResumeAll() { m_allPaused = false; }
    void SetSpeed(float factor) { m_speed = factor; }  // speed of all effects; 1: the usual speed

    // Reads the effect's script if need be. Null if the script doesn't have these settings.
    const EP_SettingsList* GetSettingsList(int effect, int settings) {
        return findSettings(effect, settings);
    }
    // Ends all effects. The next one reads its files again.
    void ForgetScripts();

private:
    struct Playing {
        engine::Weak<engine::Node> node;
        const EP_SettingsList* settings;
        Ended ended;
        float elapsed = 0;   // seconds
        size_t started = 0;  // number of steps that were started
        std::vector<std::unique_ptr<IEffect>> running;
        bool paused = false, over = false;  // `over`: the effect has ended or was stopped

        bool isDone() const { return running.empty() && started == settings->steps.size(); }
    };
    EffectPlayer2();
    void _OnFrame(float dt);
    void startDue(Playing& effect);
    Playing* find(const engine::Node* node) const;  // null if no effect plays on the node
    EP_SettingsList* findSettings(int effect, int settings);
    void readList();  // fills `m_files`
    void readScript(int effect);

    float m_speed = 1;
    float m_scale = 1;  // factor for the lengths in scripts
    bool m_allPaused = false, m_listRead = false;
    std::map<int, std::string> m_files;  // files of scripts, by effect
    std::set<int> m_read;                // effects whose scripts were read
    std::map<std::pair<int, int>, std::unique_ptr<EP_SettingsList>> m_settings;  // by effect and settings
    std::vector<std::shared_ptr<Playing>> m_playing;  // in the order in which they started
};

// A node that pauses its effect when it leaves the scene, and stops it when it is deleted.
template <class Base>
class EffectBound : public Base {
public:
    ~EffectBound() override {
        if (m_host) EffectPlayer2::GetInstance()->Stop(m_host);
    }
    void onExit() override {
        Base::onExit();
        EffectPlayer2::GetInstance()->Pause(m_host ? m_host.get() : this);
    }
    // Sets the node on which the effect plays, if it isn't this node itself.
    void SetEffectNode(engine::Node* host) { m_host = host; }

private:
    engine::Weak<engine::Node> m_host;
};

// An invisible child of the node on which the effect plays.
class EffectQZNode : public EffectBound<engine::Node> {
public:
    static EffectQZNode* create(engine::Node* host);
};

class EffectSprite : public EffectBound<engine::Sprite> {
public:
    static EffectSprite* create(const std::string& file, engine::Rect rect);  // null if the file is missing
};

class EffectSpriteBatchNode : public EffectBound<engine::SpriteBatch> {
public:
    // Null if the file is missing.
    static EffectSpriteBatchNode* create(const std::string& file, int capacity);
};

class EffectTool {
public:
    // Returns which part of a movement is done after `elapsed` seconds: 1 at its end, and for unknown curves.
    // EffectTool.cpp lists the curves. `overshoot`: how far `BackOut` and `BackIn` go back.
    static constexpr float UsualOvershoot = -99;
    static float Elastic(int curve, float duration, float elapsed, float overshoot = UsualOvershoot);
    // Returns a picture, and loads it if need be. Null if it is missing. `index`: number of the picture, from
    // 0.
    static engine::Texture* GetTexture(EP_TextureInfo& info, int index);
};
