#include "Classes/Logic/Town/Spells.h"

#include <algorithm>

#include "Classes/Data/MagicTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Town/TownNews.h"
#include "Classes/Logic/Town/UsedSpells.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/AudioManager.h"

PerAccount<Spells> playerSpells{PlayerHub::Clear::Spells};

namespace {

constexpr uint16_t ReadySound = 1001;
constexpr uint32_t TextSold = 34625;

void kitchenChanged() {
    for (auto [id, building] : GetMainPlayer()->GetBuildingList())
        if (building->isA(HouseKind::SpellKitchen))
            SceneManager::GetInstance()->GetSelfScene()->UpdatePropRoomSpace(building);
    TownNews::spellsChanged();
    StepManager::Instance()->checkStep();
}

}  // namespace

int Spells::GetMagicLevel(int spell) const {
    const auto level = m_levels.find(spell);
    return level == m_levels.end() ? 1 : level->second;
}

void Spells::BuyMagicProps(int spell) const { RequestBuyMagicProps(spell); }
void Spells::SoldMagicProps(int spell) const { RequestSoldMagicProps(spell); }
void Spells::UpgradeMagic(int spell) const { RequestUpgradeMagic(spell); }
void Spells::SpeedUpgradeMagic() const { RequestSpeedUpgradeMagic(); }
void Spells::RequestMagicInfo() const { ::RequestMagicInfo(); }

// Counts whole seconds only, so that the shown time doesn't end before the server's.
void Spells::_prosHouseUpdate(float seconds) {
    if (m_time > 0) m_time = std::max(m_time - float(int(seconds)), 0.f);
    TownNews::spellsTicked(seconds);
}

void Spells::Server_RespMagicInfo(const MSG_RESP_MAGICINFO& m) {
    const auto held = Message::entries(m.held, m.heldCount);
    m_held.assign(held.begin(), held.end());
    m_levels.clear();
    for (const auto& entry : Message::entries(m.levels, m.levelCount))
        m_levels[entry.spell] = entry.level + 1;
    m_refining = m.refining;
    m_time = float(m.seconds);
    TownNews::spellsChanged();
}

void Spells::Server_RespUpgradeMagic(const MSG_RESP_MAGIC& m) {
    m_refining = m.spell;
    m_time = float(m.seconds);
    TownNews::spellsChanged();
}

void Spells::Server_RespUpgradeMagicCompleted() {
    if (m_refining != NoSpell) m_levels[m_refining] = GetMagicLevel(m_refining) + 1;
    m_refining = NoSpell;
    m_time = 0;
    TownNews::spellsChanged();
}

void Spells::Server_RespBuyMagicProps(const MSG_RESP_MAGIC& message) {
    AudioManager::Instance()->PlayEffect(ReadySound);
    m_held.push_back(message.spell);
    kitchenChanged();
}

void Spells::Server_RespSoldMagicProps(const MSG_RESP_MAGIC& message) {
    say(TextSold);
    use(message.spell);
    kitchenChanged();
}

bool Spells::use(int spell) {
    const auto first = std::find(m_held.begin(), m_held.end(), spell);
    if (first == m_held.end()) return false;
    m_held.erase(first);
    return true;
}

// --- The kitchen, and the spells that the player has used

const Building* kitchen() {
    for (auto [id, building] : GetMainPlayer()->GetBuildingList())
        if (building->GetBaseID() == Houses::SpellKitchen && building->GetLvl() > 0) return building;
    return nullptr;
}

PerAccount<UsedSpells> usedSpells{PlayerHub::Clear::UsedSpells};

void UsedSpells::record(int spell) {
    const T_MagicInfo* row = magicTables().GetMagicInfo(uint16_t(spell));
    const Building* cooksIn = kitchen();
    if (!row || !cooksIn || row->BuildLevel > cooksIn->GetLvl()) return;
    std::erase(kinds, spell);
    kinds.insert(kinds.begin(), spell);
}

void InstallSpells() {
    Spells& spells = *playerSpells;
    Messages::on(spells, &Spells::Server_RespMagicInfo);
    Messages::on(1601, spells, &Spells::Server_RespUpgradeMagic);
    Messages::on(1602, [&] { spells.Server_RespUpgradeMagicCompleted(); });
    Messages::on(1606, spells, &Spells::Server_RespBuyMagicProps);
    Messages::on(1609, spells, &Spells::Server_RespSoldMagicProps);
    PlayerHub::on(PlayerHub::Tick::PropRoom, [&](float seconds) { spells._prosHouseUpdate(seconds); });
    Alerts::ok(AlertSellSpell, [&](int spell) { spells.SoldMagicProps(spell); });
}
