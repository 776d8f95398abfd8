#include "Classes/Logic/scene/effect/EffectPlayer2.h"

#include <algorithm>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {
// A step's values in a script are found by their order, not by their names.
enum : size_t { StartAt, KindAt, FirstParameterAt };
}  // namespace

EffectPlayer2* EffectPlayer2::GetInstance() {
    static auto* player = new EffectPlayer2;  // never deleted, since nodes may outlive statics
    return player;
}

EffectPlayer2::EffectPlayer2() { Scheduler::schedule(bind(this, &EffectPlayer2::_OnFrame)); }

// --- Scripts

void EffectPlayer2::ForgetScripts() {
    m_playing.clear();
    m_settings.clear();
    m_files.clear();
    m_read.clear();
    m_listRead = false;
}

void EffectPlayer2::readList() {
    if (std::exchange(m_listRead, true)) return;
    auto document = Tinyxml_loader::LoadDescription("xml/effect/EffectList.xml");
    Row root(document);
    if (float scale = root.f32("NodeScaleBase"); scale > 0) m_scale = scale;
    for (Row row : root) m_files[row.i32("Id")] = row.text("fn");
}

void EffectPlayer2::readScript(int effect) {
    // Effects that aren't in the list have the files 0.xml, 1.xml and so on, from this id on.
    constexpr int firstUnlisted = 2000;
    constexpr size_t mostParameters = 100;
    readList();
    auto listed = m_files.find(effect);
    std::string file =
        listed != m_files.end() ? listed->second : formatText("%d.xml", effect - firstUnlisted);
    auto document = Tinyxml_loader::LoadDescription("xml/effect/" + file);
    for (Row entry : Row(document).child()) {
        auto list = std::make_unique<EP_SettingsList>();
        for (Row picture : entry.child("Textures")) {
            EP_TextureInfo info{.type = picture.i16("type"), .file = picture.text("fn")};
            const bool hasSeveral = info.type == EP_TextureInfo::NumberedPictures;
            const int count = hasSeveral && picture.has("count") ? picture.i16("count") : 1;
            info.textures.resize(size_t(std::max(count, 0)));
            list->textures.push_back(std::move(info));
        }
        for (Row row : entry.child("effects")) {
            const std::vector<float> values = row.values(FirstParameterAt + mostParameters);
            if (values.size() < FirstParameterAt) continue;
            EP_Settings step{.kind = int16_t(values[KindAt]),
                             .start = values[StartAt],
                             .parameters = {values.begin() + FirstParameterAt, values.end()}};
            if (prepareEffectStep(step, m_scale))
                list->steps.push_back(std::move(step));
            else
                log("effect %d: step of kind %d can't be played", effect, int(step.kind));
        }
        m_settings[{effect, entry.i32("Id")}] = std::move(list);
    }
}

EP_SettingsList* EffectPlayer2::findSettings(int effect, int settings) {
    // Reads a script only once, even if it lacks these settings, since running effects point into it.
    if (m_read.insert(effect).second) readScript(effect);
    auto found = m_settings.find({effect, settings});
    return found == m_settings.end() ? nullptr : found->second.get();
}

// --- Playing

EffectPlayer2::Playing* EffectPlayer2::find(const Node* node) const {
    for (const auto& effect : m_playing)
        if (!effect->over && effect->node.get() == node) return effect.get();
    return nullptr;
}

bool EffectPlayer2::IsPlaying(const Node* node) const { return find(node); }

Node* EffectPlayer2::Play(Node* node, int effect, int settings, const Ended& ended, bool attach) {
    const EP_SettingsList* list = node && !find(node) ? GetSettingsList(effect, settings) : nullptr;
    if (!list) return node;
    auto playing = std::make_shared<Playing>(Playing{.node = node, .settings = list, .ended = ended});
    startDue(*playing);
    if (playing->isDone()) return node;
    m_playing.push_back(playing);
    // Calls `Node::addChild`, since `CometNode3` would add the child to its head.
    if (attach) node->Node::addChild(EffectQZNode::create(node));
    return node;
}

Node* EffectPlayer2::Play(int effect, int settings, const Ended& ended, bool attach) {
    EP_SettingsList* list = findSettings(effect, settings);
    if (!list || list->textures.empty()) return nullptr;
    const auto makeSprite = [](EP_TextureInfo& info) {
        return Sprite::create(EffectTool::GetTexture(info, 0));
    };
    Node* node = nullptr;
    if (list->textures.size() == 1) {
        node = makeSprite(list->textures[0]);
    } else {
        node = Node::create();
        for (EP_TextureInfo& info : list->textures) node->addChild(makeSprite(info));
    }
    return Play(node, effect, settings, ended, attach);
}

// Starts the steps that are due, and lets late ones catch up.
void EffectPlayer2::startDue(Playing& effect) {
    constexpr float smallestLateness = 0.001f;  // seconds
    const Ptr<Node> node = effect.node.get();
    const auto& steps = effect.settings->steps;
    while (node && effect.started < steps.size() && steps[effect.started].start <= effect.elapsed) {
        const EP_Settings& step = steps[effect.started++];
        auto running = startEffectStep(*node, step);
        if (!running) continue;
        const float lateness = effect.elapsed - step.start;
        const bool isFinished = lateness > smallestLateness && running->update(lateness, *node);
        if (!isFinished) effect.running.push_back(std::move(running));
    }
}

void EffectPlayer2::_OnFrame(float dt) {
    if (m_allPaused) return;
    dt *= m_speed;
    std::vector<std::shared_ptr<Playing>> ended;
    for (size_t i = 0; i < m_playing.size(); ++i) {  // no iterator, since a step can start further effects
        const std::shared_ptr<Playing> effect = m_playing[i];
        const Ptr<Node> node = effect->node.get();
        if (!node) effect->over = true;
        if (effect->over || effect->paused) continue;
        effect->elapsed += dt;
        std::erase_if(effect->running, [&](const auto& step) { return step->update(dt, *node); });
        startDue(*effect);
        if (effect->isDone()) ended.push_back(effect);
    }
    for (const auto& effect : ended) {
        if (effect->over) continue;  // stopped by the callback of another effect
        effect->over = true;
        constexpr int unusedNumber = 0;
        if (const Ptr<Node> node = effect->node.get()) effect->ended(unusedNumber, node);
    }
    std::erase_if(m_playing, [](const auto& effect) { return effect->over; });
}

void EffectPlayer2::Stop(Node* node) {
    if (Playing* effect = find(node)) effect->over = true;
}
void EffectPlayer2::Pause(Node* node) {
    if (Playing* effect = find(node)) effect->paused = true;
}
void EffectPlayer2::Resume(Node* node) {
    if (Playing* effect = find(node)) effect->paused = false;
}

// --- Nodes that pause and stop their effect

EffectQZNode* EffectQZNode::create(Node* host) {
    auto* node = autoreleased(new EffectQZNode);
    node->setVisible(false);
    node->SetEffectNode(host);
    return node;
}

EffectSprite* EffectSprite::create(const std::string& file, Rect rect) {
    auto* sprite = autoreleased(new EffectSprite);
    return sprite->init(file, rect) ? sprite : nullptr;
}

EffectSpriteBatchNode* EffectSpriteBatchNode::create(const std::string& file, int capacity) {
    auto* batch = autoreleased(new EffectSpriteBatchNode);
    return batch->init(file, capacity) ? batch : nullptr;
}
