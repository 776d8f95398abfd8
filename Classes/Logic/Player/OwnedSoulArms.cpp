#include "Classes/Logic/Player/OwnedSoulArms.h"

#include <algorithm>

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"

namespace {

bool isMadeFor(const SoulArmsInfoNode& arms, const Hero& hero) {
    const auto marks = Message::entries(arms.marks, arms.markCount);
    return hero.GetHeroInfo() && std::count(marks.begin(), marks.end(), hero.GetHeroInfo()->Mark);
}

}  // namespace

OwnedSoulArms::OwnedSoulArms(PlayerBase& owner) : m_owner(owner) {}
OwnedSoulArms::~OwnedSoulArms() = default;

void OwnedSoulArms::clear() {
    for (const auto& [id, arms] : m_arms) _unbindSoulArmsToHero(arms);
    m_arms.clear();
    points = devoured = 0;
    candidate = second = 0;
}

const SoulArmsInfoNode* OwnedSoulArms::GetSoulArm(uint16_t id) const {
    const auto found = m_arms.find(id);
    return found == m_arms.end() ? nullptr : &found->second;
}

void OwnedSoulArms::_bindSoulArmsToHero(const SoulArmsInfoNode& arms) const {
    for (auto [id, hero] : m_owner.GetHeroList())
        if (isMadeFor(arms, *hero) && hero->GetHeroInfo()->Awake) hero->SetSoulArms(&arms);
}

void OwnedSoulArms::_unbindSoulArmsToHero(const SoulArmsInfoNode& arms) const {
    for (auto [id, hero] : m_owner.GetHeroList())
        if (hero->GetSoulArms() == &arms) hero->SetSoulArms(nullptr);
}

void OwnedSoulArms::CheckEquipSoulArms(Hero& hero) const {
    if (hero.GetSoulArms() || !hero.GetHeroInfo() || !hero.GetHeroInfo()->Awake) return;
    for (const auto& [id, arms] : m_arms)
        if (isMadeFor(arms, hero)) return hero.SetSoulArms(&arms);
}

void OwnedSoulArms::own(const SoulArmsInfoNode& arms) {
    if (const SoulArmsInfoNode* before = GetSoulArm(arms.id)) _unbindSoulArmsToHero(*before);
    m_arms[arms.id] = arms;
    _bindSoulArmsToHero(m_arms[arms.id]);
}

template <class Record>
void OwnedSoulArms::keepValues(const Record& m) {
    points = m.points;
    candidate = m.candidate;
    second = m.second;
    devoured = m.devoured;
}

void OwnedSoulArms::Server_RespSoulArmsInfo(const MSG_RESP_SOULARMS_INFO& m) {
    keepValues(m);
    for (const SoulArmsInfoNode& arms : Message::entries(m.arms, m.count))
        if (arms.id) own(arms);
}

E_SoulArmsUpdate OwnedSoulArms::Server_RespUpdateSoulArmsInfo(const MSG_UPDATE_SOULARMS_INFO& m) {
    keepValues(m);
    if ((m.kind == SoulArmsNew || m.kind == SoulArmsChanged) && m.arms.id) own(m.arms);
    return E_SoulArmsUpdate(m.kind);
}
