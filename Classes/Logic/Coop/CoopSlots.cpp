#include "Classes/Logic/Coop/CoopSlots.h"

#include <algorithm>

namespace {

constexpr int Patience = 105;       // frames until the answer of the server counts as lost
constexpr size_t FewestHeroes = 6;  // with fewer heroes, the player can't send any

}  // namespace

CoopSlots::CoopSlots(std::vector<int> heroes, int spell) : m_spell{.id = spell} {
    if (heroes.size() >= FewestHeroes) m_waiting = std::move(heroes);
    for (HeroSlot& slot : m_heroes) slot.id = takeNext();
    chooseNext(Heroes - 1);  // begins at the first slot
}

int CoopSlots::takeNext() {
    if (m_waiting.empty()) return None;
    const int hero = m_waiting.front();
    m_waiting.erase(m_waiting.begin());
    return hero;
}

void CoopSlots::beginRound() {
    m_spell.freeAt -= m_frame;
    m_frame = 0;
}

bool CoopSlots::update(int frame) {
    m_frame = frame;
    bool changed = false;
    for (HeroSlot& slot : m_heroes) {
        if (slot.state != HeroSlot::Sent || frame < slot.expires) continue;
        slot.state = HeroSlot::Free;
        changed = true;
    }
    if (m_spell.state != SpellSlot::Free && frame >= m_spell.freeAt) {
        m_spell.state = SpellSlot::Free;
        changed = true;
    }
    return changed;
}

// --- Sending

bool CoopSlots::canSend(int slot) const {
    if (slot == Spell) return m_spell.state == SpellSlot::Free && m_spell.id;
    return hero(slot).state == HeroSlot::Free && hero(slot).id != None;
}

void CoopSlots::choose(int slot) {
    if (canSend(slot)) m_chosen = slot;
}

// Tries the slots after this one first, and this one last.
void CoopSlots::chooseNext(int after) {
    m_chosen = None;
    for (int i = 1; i <= Heroes && m_chosen == None; ++i) choose((after + i) % Heroes);
}

int CoopSlots::send(int frame) {
    const int expires = frame + Patience;
    if (m_chosen == Spell) {
        m_chosen = None;
        m_spell.state = SpellSlot::Sent;
        m_spell.freeAt = expires;
        return m_spell.id;
    }
    HeroSlot& slot = m_heroes[size_t(m_chosen)];
    slot.state = HeroSlot::Sent;
    slot.expires = expires;
    chooseNext(m_chosen);
    return slot.id;
}

void CoopSlots::freeUnconfirmed() {
    for (HeroSlot& slot : m_heroes)
        if (slot.state == HeroSlot::Sent) slot.state = HeroSlot::Free;
    if (m_spell.state == SpellSlot::Sent) m_spell.state = SpellSlot::Free;
}

// --- Answers of the server, and deaths

void CoopSlots::enter(int hero) {
    for (HeroSlot& slot : m_heroes)
        if (slot.id == hero) slot.state = HeroSlot::OnField;
}

void CoopSlots::cast(int freeAt) {
    m_spell.state = SpellSlot::Pauses;
    m_spell.freeAt = freeAt;
}

int CoopSlots::replace(int hero) {
    const auto slot = std::ranges::find(m_heroes, hero, &HeroSlot::id);
    if (slot == m_heroes.end() || slot->state == HeroSlot::Dead) return None;
    const int next = takeNext();
    if (next == None)
        slot->state = HeroSlot::Dead;
    else
        *slot = {.id = next};
    if (m_chosen == None) chooseNext(int(slot - m_heroes.begin()));
    return next;
}

bool CoopSlots::areAllDead() const {
    return std::ranges::all_of(m_heroes, [](const HeroSlot& slot) { return slot.state == HeroSlot::Dead; });
}
