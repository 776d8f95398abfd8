// Bonuses for all heroes of a family or a race: the levels of skins, and of the guardians.
#include <algorithm>
#include <vector>

#include "Classes/Battle/kernel/SceneBattleOperation.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"

namespace {

constexpr int AllRaces = 0;

// Updates the bonuses that the heroes of a race get from its guardian.
void refreshProtectors(int race) {
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (race == AllRaces || (hero->GetHeroInfo() && hero->GetHeroInfo()->Race == race))
            GetMainPlayer()->_reflashHeroProtectorLvl(hero);
}

}  // namespace

// --- Skins

void PlayerBase::_setHeroSkinLvl(uint16_t skin, uint8_t level) {
    const T_HeroSkinInfo* row = heroSkinTables().GetHeroSkinInfo(skin);
    if (!row) return;
    std::vector<HeroSkinLvlInfo>& levels = m_skinLevels[row->Mark];
    auto known = std::find_if(levels.begin(), levels.end(), [=](const auto& l) { return l.skin == skin; });
    if (known == levels.end())
        levels.push_back({skin, level});
    else
        known->level = level;
}

const std::vector<HeroSkinLvlInfo>& PlayerBase::GetHeroSkinLvlInfo(int mark) const {
    static const std::vector<HeroSkinLvlInfo> none;
    const auto levels = m_skinLevels.find(mark);
    return levels == m_skinLevels.end() ? none : levels->second;
}

void PlayerBase::_reflashHeroSkinLvlByHero(int mark) {
    for (auto [id, hero] : m_heroes) {
        const int family = hero->GetHeroInfo() ? hero->GetHeroInfo()->Mark : 0;
        if (mark >= 0 && mark != family) continue;
        const auto levels = m_skinLevels.find(family);
        if (levels != m_skinLevels.end()) hero->SetHeroSkinLvlInfo(levels->second);
    }
}

std::vector<MSG_RESP_HEROSKIN_TEMP> Player::GetHeroSkinDataAll(int mark) const {
    std::vector<MSG_RESP_HEROSKIN_TEMP> skins;
    for (const auto& [id, skin] : heroSkins)
        if (const T_HeroSkinInfo* row = heroSkinTables().GetHeroSkinInfo(id); row && row->Mark == mark)
            skins.push_back(skin);
    return skins;
}

void Player::_updateHeroSkin(float seconds) {
    const auto step = uint32_t(seconds + 0.05f);  // whole seconds; 1.95 count as two
    for (auto& [id, skin] : heroSkins)
        if (skin.lent == 1) skin.seconds -= std::min(step, skin.seconds);
}

static void handleSkins(Player* player) {
    // The skins that the player has, and which of them his heroes wear.
    Messages::on<MSG_RESP_HEROSKIN_INFO>([=](auto& m) {
        for (const auto& skin : Message::entries(m.skins, m.count)) player->heroSkins[skin.skin] = skin;
    });
    Messages::on<MSG_RESP_UPDATE_HEROSKIN>([=](auto& m) {
        for (const auto& skin : Message::entries(m.skins, m.count))
            if (m.action == m.Lost)
                player->heroSkins.erase(skin.skin);
            else
                player->heroSkins[skin.skin] = skin;
        HeroNews::ownedSkinsChanged();
    });
    // The levels of skins.
    Messages::on<MSG_RESP_NEW_HEROSKINUP>([=](auto& m) {
        const T_HeroSkinInfo* row = heroSkinTables().GetHeroSkinInfo(m.skin);
        if (m.result || !row) return;
        player->_setHeroSkinLvl(m.skin, m.level);
        player->_reflashHeroSkinLvlByHero(row->Mark);
        HeroNews::skinsChanged();
    });
    Messages::on<MSG_RESP_NEW_HEROSKINUP_INFO>([=](auto& m) {
        PlayerBase* owner = Owners::of(m.userId);
        for (auto skin : Message::entries(m.skins, m.count)) owner->_setHeroSkinLvl(skin.skin, skin.level);
        if (m.last == 1) owner->_reflashHeroSkinLvlByHero();
    });
}

// --- Guardians

bool isProtectorActive() {
    for (int race = 1; race <= RaceCount; ++race)
        if (GetMainPlayer()->GetProtectorLvl(race)) return true;
    return false;
}

void Player::SetProtectorLvl(int race, int level) {
    if (isRace(race)) m_protectors[size_t(race) - 1] = uint16_t(level);
}

void Player::_reflashHeroProtectorLvl(Hero* hero) const {
    const int race = hero->GetHeroInfo() ? hero->GetHeroInfo()->Race : 0;
    if (!hero->pet && isRace(race)) hero->SetProtectorLv(uint8_t(GetProtectorLvl(race)));
}

static void handleGuardians(Player* player) {
    // Also updates the heroes, since they may have arrived before this message.
    Messages::on<MSG_RESP_PROTECTORS_INFO>([=](auto& m) {
        for (int race = 1; race <= RaceCount; ++race) player->SetProtectorLvl(race, m.levels[race - 1]);
        refreshProtectors(AllRaces);
        SceneBattleSwitcher::Instance()->SetProtectorAvailability(m.absent);
    });
    const auto woken = [=](const MSG_RESP_PROTECTOR_UPGRADE& m) {
        if (m.result) return;
        for (int race = 1; race <= RaceCount; ++race) player->SetProtectorLvl(race, 1);
        refreshProtectors(AllRaces);
        HeroNews::guardiansWoke();
    };
    const auto upgraded = [=](const MSG_RESP_PROTECTOR_UPGRADE& m) {
        if (!m.result && isRace(m.race)) {
            player->SetProtectorLvl(m.race, player->GetProtectorLvl(m.race) + 1);
            refreshProtectors(m.race);
        }
        HeroNews::guardianAnswered();
    };
    Messages::on<MSG_RESP_PROTECTOR_UPGRADE>(4203, woken);
    Messages::on<MSG_RESP_PROTECTOR_UPGRADE>(4205, upgraded);
}

void InstallHeroBonuses() {
    handleSkins(GetMainPlayer());
    handleGuardians(GetMainPlayer());
}
