#include "Classes/Logic/LocalData/UserLocalData.h"

#include <set>

#include "Classes/Data/Heroes.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/PlayerHub.h"

namespace {

constexpr int32_t FirstCoopSpell = 12;  // for players who haven't chosen one yet

// What a kind stores besides its number.
enum class Content {
    Nothing,
    Layouts,
    Lineups,
    Heroes,
    Groups,  // of heroes, each in a text of its own
    GroupsInOneText,
    Racing,
    Championship,
    SoulArmsLocks,
    Friends,
};

Content contentOf(E_UserLocalDataType kind) {
    switch (kind) {
        case LocalHomeLayout:
        case LocalTeamDefend:
        case LocalWorldBossOne: return Content::Layouts;
        case LocalBestOfThree:
        case LocalSandTable:
        case LocalTeamDungeon:
        case LocalUncharted: return Content::Lineups;
        case LocalSweepHeroes:
        case LocalGuildBoss:
        case LocalWorldBoss:
        case LocalLeague:
        case LocalHeroPreference:
        case LocalCoop:
        case LocalCampBoss:
        case LocalHeroBinding: return Content::Heroes;
        case LocalCampDungeon: return Content::Groups;
        case LocalUnchartedBoss: return Content::GroupsInOneText;
        case LocalRacing: return Content::Racing;
        case LocalChampionship: return Content::Championship;
        case LocalSoulArmsLock: return Content::SoulArmsLocks;
        case LocalFriendLove: return Content::Friends;
        case LocalFestival:
        case LocalMarketingEvents:
        case LocalKinds: return Content::Nothing;
    }
    return Content::Nothing;
}

// Whether the number that is stored with a kind of data is the index of the selected entry.
bool choosesOne(E_UserLocalDataType kind) {
    return contentOf(kind) == Content::Layouts || kind == LocalTeamDungeon || kind == LocalCampDungeon;
}

void dropLostHeroes(HeroIds& heroes) {
    std::erase_if(heroes, [](int32_t hero) { return !ownHero(uint32_t(hero)); });
}

// Returns `spell` if it is still offered, or if the list of offers is empty; else the last spell in it.
int32_t offeredSpell(int32_t spell) {
    const auto spells = teamTables().GetMultiPveMagicIds();
    for (const auto& offered : spells)
        if (offered.MagicID == spell) return spell;
    return spells.empty() ? spell : spells.back().MagicID;
}

// Returns the number that was read for a kind, or what replaces an invalid one.
int32_t checkedNumber(E_UserLocalDataType kind, int32_t number) {
    if (kind == LocalCoop) return offeredSpell(number);
    if (choosesOne(kind)) return number >= 0 && number < int32_t(MostSaved) ? number : 0;
    // Kinds of line-ups that have no selected entry always store 0.
    return contentOf(kind) == Content::Lineups ? 0 : number;
}

}  // namespace

void InstallLocalData() {
    PlayerHub::on(PlayerHub::Clear::LocalData, [] { UserLocalData::Instance()->ClearData(); });
}

UserLocalData* UserLocalData::Instance() {
    static UserLocalData data;
    return &data;
}

void UserLocalData::ClearData() {
    m_loaded.fill(false);
    m_changed.fill(false);
    m_numbers.fill(0);
    m_numbers[LocalCoop] = FirstCoopSpell;
    m_layouts = {};
    m_lineups = {};
    for (int kind = 0; kind < LocalKinds; ++kind)
        if (contentOf(E_UserLocalDataType(kind)) == Content::Lineups)
            m_lineups[size_t(kind)].resize(MostSaved);
    m_heroes = {};
    m_groups = {};
    m_racing = {};
    m_championship = {};
    m_locks = {};
    m_friends = {};
}

bool UserLocalData::LoadUserLocalData(E_UserLocalDataType kind) {
    if (kind < 0 || kind >= LocalKinds) return false;
    LocalFileManager* files = LocalFileManager::Instance();
    const int64_t user = ownId();
    if (!std::exchange(m_loaded[kind], true)) {
        files->Load(kind);
        if (auto entry = files->GetUserXmlStrData(kind, user))
            decode(kind, *entry);
        else if (kind == LocalCoop)
            m_numbers[kind] = offeredSpell(FirstCoopSpell);
    }
    return files->GetUserXmlStrData(kind, user) != nullptr;
}

void UserLocalData::decode(E_UserLocalDataType kind, const UserXmlStrData& entry) {
    m_numbers[kind] = checkedNumber(kind, entry.index);
    const std::string text = entry.texts.empty() ? "" : entry.texts[0];
    auto readAll = [&](auto& list) {
        list.clear();
        for (size_t i = 0; i < std::min(entry.texts.size(), MostSaved); ++i)
            LocalText::read(entry.texts[i], list.emplace_back());
    };
    switch (contentOf(kind)) {
        case Content::Nothing: break;
        case Content::Layouts: readAll(m_layouts[kind]); break;
        case Content::Lineups: readAll(m_lineups[kind]); break;
        case Content::Heroes: LocalText::read(text, m_heroes[kind]); break;
        case Content::Groups:
            readAll(m_groups[kind]);
            m_groups[kind].resize(MostSaved);
            break;
        case Content::GroupsInOneText: LocalText::read(text, m_groups[kind]); break;
        case Content::Racing: LocalText::read(text, m_racing); break;
        case Content::Championship: LocalText::read(text, m_championship); break;
        case Content::SoulArmsLocks: LocalText::read(text, m_locks); break;
        case Content::Friends: LocalText::read(text, m_friends); break;
    }
}

UserXmlStrData UserLocalData::encode(E_UserLocalDataType kind) const {
    UserXmlStrData entry{.index = m_numbers[kind], .texts = {}};
    auto writeAll = [&](const auto& list) {
        for (const auto& one : list) entry.texts.push_back(LocalText::write(one));
    };
    switch (contentOf(kind)) {
        case Content::Nothing: break;
        case Content::Layouts: writeAll(m_layouts[kind]); break;
        case Content::Lineups: writeAll(m_lineups[kind]); break;
        case Content::Heroes: entry.texts = {LocalText::write(m_heroes[kind])}; break;
        case Content::Groups: writeAll(m_groups[kind]); break;
        case Content::GroupsInOneText: entry.texts = {LocalText::write(m_groups[kind])}; break;
        case Content::Racing: entry.texts = {LocalText::write(m_racing)}; break;
        case Content::Championship: entry.texts = {LocalText::write(m_championship)}; break;
        case Content::SoulArmsLocks: entry.texts = {LocalText::write(m_locks)}; break;
        case Content::Friends: entry.texts = {LocalText::write(m_friends)}; break;
    }
    return entry;
}

void UserLocalData::FlushData(E_UserLocalDataType kind) {
    if (!std::exchange(m_changed[kind], false)) return;
    LocalFileManager::Instance()->SetUserXmlStrData(kind, ownId(), encode(kind));
    LocalFileManager::Instance()->Save(kind);
}

void UserLocalData::SetUserLocalData(E_UserLocalDataType kind, const UserXmlStrData& entry) {
    LoadUserLocalData(kind);
    decode(kind, entry);
}

// --- Changes. The kind has to be loaded first, or the next write would delete its saved data

void UserLocalData::SetChanged(E_UserLocalDataType kind) {
    LoadUserLocalData(kind);
    m_changed[kind] = true;
}

int32_t UserLocalData::GetIndex(E_UserLocalDataType kind) {
    LoadUserLocalData(kind);
    return m_numbers[kind];
}

void UserLocalData::SetIndex(E_UserLocalDataType kind, int32_t index) {
    if (!choosesOne(kind) || index < 0 || index >= int32_t(MostSaved)) return;
    SetNumber(kind, index);
}

void UserLocalData::SetNumber(E_UserLocalDataType kind, int32_t value) {
    LoadUserLocalData(kind);
    m_numbers[kind] = value;
    m_changed[kind] = true;
}

size_t UserLocalData::GetLayoutNum(E_UserLocalDataType kind) {
    LoadUserLocalData(kind);
    return m_layouts[kind].size();
}

BuildingLayout* UserLocalData::GetLayout(E_UserLocalDataType kind, int index) {
    if (index < 0 || size_t(index) >= GetLayoutNum(kind)) return nullptr;
    BuildingLayout& layout = m_layouts[kind][size_t(index)];
    for (auto& [key, building] : layout) dropLostHeroes(building.heroes);
    return &layout;
}

bool UserLocalData::UpdateLayout(E_UserLocalDataType kind, int index, const BuildingLayout& layout) {
    if (contentOf(kind) != Content::Layouts || index < 0 || index >= int(MostSaved)) return false;
    if (size_t(index) < GetLayoutNum(kind))
        m_layouts[kind][size_t(index)] = layout;
    else
        m_layouts[kind].push_back(layout);
    m_changed[kind] = true;
    return true;
}

size_t UserLocalData::GetLineupNum(E_UserLocalDataType kind) {
    LoadUserLocalData(kind);
    return m_lineups[kind].size();
}

const LocalData_Lineup* UserLocalData::GetLocalLineup(E_UserLocalDataType kind, int index) {
    return index >= 0 && size_t(index) < GetLineupNum(kind) ? &m_lineups[kind][size_t(index)] : nullptr;
}

bool UserLocalData::UpdateLocalLineup(E_UserLocalDataType kind,
                                      const std::vector<LocalData_Lineup>& lineups) {
    if (contentOf(kind) != Content::Lineups || lineups.size() != MostSaved) return false;
    LoadUserLocalData(kind);
    m_lineups[kind] = lineups;
    m_changed[kind] = true;
    return true;
}

HeroIds& UserLocalData::heroes(E_UserLocalDataType kind) {
    LoadUserLocalData(kind);
    return m_heroes[kind];
}

HeroIds& UserLocalData::_checkHeroIds(E_UserLocalDataType kind) {
    dropLostHeroes(heroes(kind));
    return m_heroes[kind];
}

HeroIds UserLocalData::fighters(E_UserLocalDataType kind, size_t most, Families families) {
    HeroIds able;
    std::set<int> chosenFamilies;
    for (int32_t id : _checkHeroIds(kind)) {
        const Hero* hero = ownHero(uint32_t(id));
        if (able.size() == most || !hero->fights()) continue;
        const bool isNewFamily = chosenFamilies.insert(hero->GetHeroInfo()->Mark).second;
        if (isNewFamily || families == AnyFamily) able.push_back(id);
    }
    return able;
}

std::vector<HeroIds>& UserLocalData::heroGroups(E_UserLocalDataType kind) {
    LoadUserLocalData(kind);
    for (HeroIds& group : m_groups[kind]) dropLostHeroes(group);
    return m_groups[kind];
}

void UserLocalData::ForgetHero(int32_t hero) {
    for (int i = 0; i < LocalKinds; ++i) {
        const auto kind = E_UserLocalDataType(i);
        LoadUserLocalData(kind);
        size_t removed = std::erase(m_heroes[kind], hero);
        for (HeroIds& group : m_groups[kind]) removed += std::erase(group, hero);
        for (auto& layout : m_layouts[kind])
            for (auto& [key, building] : layout) removed += std::erase(building.heroes, hero);
        for (LocalData_Lineup& lineup : m_lineups[kind])
            for (int32_t& slot : lineup.heroes)
                if (slot == hero) {
                    slot = 0;
                    ++removed;
                }
        if (kind == LocalRacing)
            for (HeroIds* tab : {&m_racing.first, &m_racing.second}) removed += std::erase(*tab, hero);
        if (!removed) continue;
        m_changed[kind] = true;
        FlushData(kind);
    }
}

LocalData_Racing& UserLocalData::GetRacingHeroInfo() {
    LoadUserLocalData(LocalRacing);
    dropLostHeroes(m_racing.first);
    dropLostHeroes(m_racing.second);
    return m_racing;
}

const LocalData_HeroChampionship& UserLocalData::GetHeroChampionship() {
    LoadUserLocalData(LocalChampionship);
    return m_championship;
}

void UserLocalData::UpdateHeroChampionship(const LocalData_HeroChampionship& team) {
    LoadUserLocalData(LocalChampionship);
    m_championship = team;
    m_changed[LocalChampionship] = true;
}

const LocalData_SoulArmsLock& UserLocalData::GetSoulArmsLock() {
    LoadUserLocalData(LocalSoulArmsLock);
    return m_locks;
}

void UserLocalData::UpdateSoulArmsLock(const LocalData_SoulArmsLock& locks) {
    LoadUserLocalData(LocalSoulArmsLock);
    m_locks = locks;
    m_changed[LocalSoulArmsLock] = true;
}

LocalData_Users& UserLocalData::friendLove() {
    LoadUserLocalData(LocalFriendLove);
    return m_friends;
}
