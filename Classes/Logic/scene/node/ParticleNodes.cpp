/*
 * Starts and times particle effects according to a node's description. Three of the node types
 * look up a `ParticleEntry`, pass its settings to `ParticleTool` children, and learn from the
 * `burstEnded` callback when a burst is over; outside a series, this leads to `reportPlayStop`.
 * `ChimneyNode` instead moves pooled sprites itself in each frame, and `ParticleNode` shows a
 * loaded particle system and counts its remaining time. The entries are pointers into the
 * description, which must therefore outlive their use.
 */
#include "Classes/Logic/scene/node/ParticleNodes.h"

#include <climits>

#include "Classes/Logic/scene/node/ByteOf.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/ParticleTool.h"
#include "engine/base/Random.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/SpriteBatch.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

constexpr int foremost = INT_MAX;

// Returns the entry of a status; null if it is missing or has no settings.
const ParticleEntry* entryOf(const NodeInfo* info, int status) {
    const auto* entry = info ? info->entry<ParticleEntry>(status) : nullptr;
    // Callers use `front()` and `back()` of the settings without a check, so an empty list must
    // not get through.
    return entry && !entry->settings.empty() ? entry : nullptr;
}

}  // namespace

// --- ExplodeNode

void ExplodeNode::Play(int status) {
    const ParticleEntry* entry = entryOf(m_info, status);
    if (!entry) return;
    // Of three or more settings, only the first and the last are used.
    m_running = entry->settings.size() > 1 ? 2 : 1;
    for (int i = 0; i < m_running; ++i) {
        const ParticleSettings& settings = i == 0 ? entry->settings.front() : entry->settings.back();
        if (!m_bursts[i]) {
            m_bursts[i] = ParticleTool::create(settings, bind(this, &ExplodeNode::burstEnded));
            addChild(m_bursts[i]);
        }
        // A burst kept from an earlier play still has the settings of that play, so they are
        // replaced before it starts.
        m_bursts[i]->SetSettings(settings);
        m_bursts[i]->Play(entry->count);
    }
}

void ExplodeNode::burstEnded(ParticleTool*) {
    // Of two bursts, the one that ends first only lowers the count; the second one reports the
    // end.
    --m_running;
    if (m_running == 0) reportPlayStop();
}

// --- FountainNode

void FountainNode::Play(int count) {
    constexpr int onlyStatus = 0;
    const ParticleEntry* entry = entryOf(m_info, onlyStatus);
    if (!entry) return;
    const ParticleSettings& settings = entry->settings.front();
    if (!m_burst) {
        m_burst = ParticleTool::create(settings, bind(this, &FountainNode::burstEnded));
        addChild(m_burst);
    }
    m_burst->SetSettings(settings);
    // Not std::clamp: descriptions may have a `least` above `most`.
    m_burst->Play(std::max<int>(std::min<int>(count, entry->most), entry->least));
}

// --- SimpleParticleNode

void SimpleParticleNode::Play(int status) {
    // A status without usable settings falls back to status 0. `m_status` keeps the status that
    // was found, and `runDelay` plays that one.
    if (!entryOf(m_info, status)) status = 0;
    m_entry = entryOf(m_info, status);
    m_status = m_entry ? status : -1;
    if (!m_entry) return;
    if (const float seconds = m_entry->DelayTime; !m_hasWaited && seconds != 0) {
        // A negative delay stands for a random one: -3 gives a time between 0 and 3 seconds.
        // `runDelay` calls `Play` again when it has passed, and `m_hasWaited` then leads past this
        // branch.
        m_delay = seconds > 0 ? seconds : random01() * -seconds;
        Scheduler::schedule(bind(this, &SimpleParticleNode::runDelay));
        return;
    }
    m_offset = {};
    // Stays -1 if `layLine` isn't called or finds no usable line; a series then goes on at one
    // point without end.
    m_stepsLeft = -1;
    if (m_entry->NodeType == ParticleEntry::AlongLine) layLine();
    removeChildren();
    AddParticle();
    m_repeats = m_entry->Interval > 0;
    // Without an interval only the first burst is shown, even if a line was laid.
    if (!m_repeats) return;
    m_untilNext = m_entry->Interval;
    Scheduler::schedule(bind(this, &SimpleParticleNode::repeat));
}

void SimpleParticleNode::runDelay(float dt) {
    m_delay -= dt * QZ_SAME_NAME::ActionManager::GetInstance()->GetSpeedUp();
    if (m_delay > 0) return;
    // Must be set before `Play`, which would otherwise start the delay again.
    m_hasWaited = true;
    Scheduler::unschedule(bind(this, &SimpleParticleNode::runDelay));
    Play(m_status);
}

// Computes the step from one burst to the next: `Dis` along the longer side of the line, and in proportion
// along the other.
void SimpleParticleNode::layLine() {
    const float dx = m_entry->dx, dy = m_entry->dy, distance = m_entry->Dis;
    const float longer = std::max(std::abs(dx), std::abs(dy));
    if (distance <= 0 || longer <= 0) return;
    // For a line of (100, 50) and a `Dis` of 30, the step is (30, 15). 100 / 30 rounds to 3
    // bursts; `Play` adds the first, so 2 steps are left.
    m_step = Point{dx, dy} * (distance / longer);
    const int bursts = int(longer / distance + 0.5f);  // rounded
    m_stepsLeft = std::max(bursts - 1, 0);
}

void SimpleParticleNode::AddParticle() {
    const ParticleSettings& settings = m_entry->settings.front();
    auto* tool = ParticleTool::create(settings, bind(this, &SimpleParticleNode::burstEnded));
    tool->setPosition(Point{float(settings.x), float(settings.y)} + m_offset);
    addChild(tool);
    tool->Play(m_entry->count);
}

void SimpleParticleNode::repeat(float dt) {
    // Intervals shrink with the speed-up: at 2, an interval of 3 seconds passes in 1.5.
    m_untilNext -= dt * QZ_SAME_NAME::ActionManager::GetInstance()->GetSpeedUp();
    if (m_untilNext > 0) return;
    m_untilNext = m_entry->Interval;
    if (m_stepsLeft == 0) {  // all bursts of the line have been added
        m_repeats = false;
        Scheduler::unschedule(bind(this, &SimpleParticleNode::repeat));
        return;
    }
    // A series at one point has -1 here, so neither its count nor its offset changes.
    if (m_stepsLeft > 0) {
        --m_stepsLeft;
        m_offset = m_offset + m_step;
    }
    AddParticle();
}

void SimpleParticleNode::burstEnded(ParticleTool* tool) {
    if (m_entry->Interval > 0)
        tool->remove();  // a series never reports its end
    else
        reportPlayStop();
}

void SimpleParticleNode::onEnter() {
    OwnPaceNode::onEnter();
    // Takes up a series that `onExit` interrupted; `m_untilNext` and `m_stepsLeft` have kept their
    // values.
    if (m_repeats) Scheduler::schedule(bind(this, &SimpleParticleNode::repeat));
}

// `runDelay` stays scheduled, so that a delay also passes while the node isn't shown.
void SimpleParticleNode::onExit() {
    Scheduler::unschedule(bind(this, &SimpleParticleNode::repeat));
    OwnPaceNode::onExit();
}

// --- ChimneyNode

void ChimneyNode::Play(int status) {
    // Clears the old puffs first, since their sprites belong to the batch that is replaced below.
    stop();
    m_entry = m_info ? m_info->entry<ChimneyEntry>(status) : nullptr;
    m_batch = m_entry ? SpriteBatch::create(m_entry->SmokeFileName) : nullptr;
    if (!m_batch) return;
    m_status = status;
    m_sincePuff = 0;
    Sprite* still = Sprite::create(m_batch->getTexture());  // a puff that stays at the chimney
    InitSmoke(*still);
    addChild(still, foremost);
    addChild(m_batch);
}

void ChimneyNode::stop() {
    // Without a batch, `smoke` does nothing, although it remains scheduled. The puffs are dropped
    // too, because they point to sprites below the children removed here.
    m_batch = nullptr;
    m_puffs.clear();
    removeChildren();
}

void ChimneyNode::onEnter() {
    INode::onEnter();
    schedule(bind(this, &ChimneyNode::smoke));
}

void ChimneyNode::InitSmoke(Sprite& puff) const {
    const int range = m_entry->Randomdx;
    // Gives whole numbers from 0 to `range` - 1; the check also avoids a remainder by 0.
    const auto somewhere = [range] { return range >= 1 ? float(randomInt() % range) : 0; };
    puff.setScale(m_entry->BeginScale);
    puff.setOpacity(byteOf(m_entry->BeginAlpha));
    // Two statements fix which random number becomes x; the order in which arguments are evaluated
    // isn't fixed.
    const float x = somewhere(), y = somewhere();
    puff.setPosition(x, y);
}

ChimneyNode::Puff& ChimneyNode::freePuff() {
    for (Puff& puff : m_puffs)
        if (!puff.used) return puff;
    Sprite* sprite = Sprite::create(m_batch->getTexture());
    m_batch->addChild(sprite, foremost - int(m_puffs.size()));  // drawn behind the older ones
    const float range = m_entry->RightX - m_entry->LeftX;
    // The drift is chosen once and stays the same when the puff is used again. Adding a puff can
    // move the others in memory, so a reference from an earlier call may no longer be valid.
    m_puffs.push_back({.sprite = sprite, .drift = m_entry->LeftX + range * random01()});
    return m_puffs.back();
}

// Lets a puff rise, fade and grow, or hides it at the end.
void ChimneyNode::rise(Puff& puff, float dt) const {
    const ChimneyEntry& e = *m_entry;
    const float part = dt / e.WhiteSmokeDuration;  // the part of the puff's life that passes in this frame
    Sprite& sprite = *puff.sprite;
    puff.alpha += part * (e.EndAlpha - e.BeginAlpha);
    // Opacity, not a clock, ends a puff, so `BeginAlpha` must be above `EndAlpha`; otherwise the
    // puff disappears at its first update. From 200 to 0 in 2 seconds, a frame of 0.1 seconds
    // takes away 10.
    puff.used = puff.alpha > e.EndAlpha;
    sprite.setVisible(puff.used);
    if (!puff.used) return;
    sprite.setPosition(sprite.getPosition() + Point{puff.drift, e.WhiteSmokeMoveLen} * part);
    sprite.setScale(sprite.getScale() + part * (e.EndScale - e.BeginScale));
    sprite.setOpacity(byteOf(puff.alpha));
}

void ChimneyNode::smoke(float dt) {
    // A duration of 0 would lead to a division by 0 in `rise`.
    if (!m_batch || m_entry->WhiteSmokeDuration <= 0) return;
    // Old puffs move before new ones are added, so a new puff is first shown at its starting
    // place.
    for (Puff& puff : m_puffs)
        if (puff.used) rise(puff, dt);

    const ChimneyEntry& e = *m_entry;
    m_sincePuff += dt;
    if (m_sincePuff < e.PopInterval) return;
    m_sincePuff = 0;
    for (int i = 0; i < e.SmokeNum; ++i) {
        Puff& puff = freePuff();
        puff.used = true;
        puff.alpha = e.BeginAlpha;
        puff.sprite->setVisible(true);
        InitSmoke(*puff.sprite);
    }
}

// --- ParticleNode

void ParticleNode::Play(int status) {
    stop();
    m_status = status;
    auto* system = m_info ? ParticleSystem::create("animation/particle/" + m_info->file) : nullptr;
    if (!system) return;
    constexpr float scaleOnMaps = 2;  // the inverse scale below undoes the scale of this node
    system->setScale(scaleOnMaps * NodeManager::GetInstance()->inverseScale());
    m_left = system->getDuration();
    if (m_left != Endless) {
        // Takes the longer of the two times: a duration of 0.1 and a life of 1 give 1 second.
        m_left = std::max(m_left, system->getLife());
        system->setRemovedWhenFinished(true);
        Scheduler::schedule(bind(this, &ParticleNode::count));
    }
    addChild(system);
}

void ParticleNode::count(float dt) {
    m_left -= dt;
    if (m_left > 0) return;
    // Stops before the report, so that a play started in response to it isn't removed again.
    stop();
    PlayEndCallback();
}

void ParticleNode::stop() {
    Scheduler::unschedule(bind(this, &ParticleNode::count));
    removeChildren();
}

void ParticleNode::ResumeActions() {
    // `stop` leaves `m_left` unchanged, so it still tells whether the system was endless.
    stop();
    if (m_left == Endless)
        Play(m_status);
    else
        PlayEndCallback();
}
