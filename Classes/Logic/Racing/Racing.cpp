#include "Classes/Logic/Racing/Racing.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

PerAccount<Player_Racing> playerRacing{PlayerHub::Clear::Racing};

const MSG_RESP_FRONT_RANK* Player_Racing::GetFrontRank(E_FrontRankType board) const {
    auto found = fronts.find(board);
    return found == fronts.end() ? nullptr : &found->second;
}

int Player_Racing::opensIn() {
    constexpr int minute = 60, day = 86'400;  // seconds
    const RacingConfig& config = arenaTables().GetRacingConfig();
    const int now = int(GetMainPlayer()->GetServerTime() % day);
    // Each day there are no races from `StartingTime` to `EndTime`.
    const int closes = config.StartingTime * minute, lastClosed = config.EndTime * minute;
    const bool hasClosed = now >= closes, opensLater = now <= lastClosed;
    const bool isClosedAtMidnight = lastClosed < closes;
    const bool isClosed = isClosedAtMidnight ? hasClosed || opensLater : hasClosed && opensLater;
    return isClosed ? (lastClosed - now + day) % day + 1 : 0;
}

std::string Player_Racing::openingText() {
    constexpr bool roundUp = true;
    return engine::formatText(GetTextInfo(Texts::GreenRests),
                              FormateTime(opensIn(), FormateMinutes, roundUp));
}

bool Player::CheckRacingTime(bool show) const {
    const bool areOpen = Player_Racing::opensIn() == 0;
    if (!areOpen && show) say(Player_Racing::openingText());
    return areOpen;
}

HeroSpec racerOf(const RacingHero& slot, int id, const NewRacingEnemyInfoXData* extras) {
    HeroSpec spec{.kind = slot.hero,
                  .id = id,
                  .level = slot.level,
                  .skillLevel = slot.skillLevel,
                  .talent = slot.talent,
                  .posyLevel = slot.posyLevel,
                  .hallow = slot.hallow};
    std::ranges::copy(slot.posys, spec.posys.begin());
    if (!extras) return spec;
    // Returns this hero's entry in a list of `extras`; null: none.
    const auto entryIn = [&](const auto& list, uint8_t count) {
        const auto entries = Message::entries(list, count);
        auto found = std::ranges::find(entries, slot.hero, [](const auto& entry) { return entry.hero; });
        return found == entries.end() ? nullptr : &*found;
    };
    if (const auto* arms = entryIn(extras->soulArms, extras->soulArmsCount)) spec.soulArms = *arms;
    if (const auto* pet = entryIn(extras->pets, extras->petCount))
        spec.pet = {.kind = pet->kind, .id = id, .level = pet->level, .skillExp = pet->skillExp};
    const uint8_t bonuses = extras->bonusCount;
    if (const auto* fate = entryIn(extras->fates, bonuses)) spec.fateLevel = fate->level;
    if (const auto* skin = entryIn(extras->skins, bonuses))
        std::ranges::copy(skin->bonuses, spec.skin.begin());
    if (const auto* guardian = entryIn(extras->guardians, bonuses)) spec.protectorLevel = guardian->level;
    if (const auto* peak = entryIn(extras->peaks, bonuses)) spec.peakLevel = peak->level;
    return spec;
}

int32_t honorAtStake(int32_t rank, int64_t ownPower, int64_t enemyPower, bool hasChosenHim) {
    const RacingEachPrize* prize = rank >= 1 ? arenaTables().GetRacingEachPrize(rank) : nullptr;
    if (!prize) return 0;
    const int percent = (enemyPower < ownPower ? 20 : 10) / (hasChosenHim ? 2 : 1);
    return prize->atStake * percent / 100;
}

bool Player_Racing::hasInfo() const { return info.userId && info.userId == GetMainPlayer()->GetUserId(); }

void Player_Racing::take(const MSG_RESP_NEW_RACING_INFO& m) {
    info = m;
    rank = m.rank;
    extras.clear();
    GetMainPlayer()->racingNum = m.left;
}

void Player_Racing::update(float seconds) {
    constexpr float missing = 0.05f;  // `seconds` may be slightly less than a whole second
    if (hasInfo()) info.seasonLeft = std::max(info.seasonLeft - int(seconds + missing), 0);
}

const MSG_RESP_NEW_RACING_DEFEND_LINEUP::Entry* Player_Racing::GetRacingHeroPetInfo(int family) const {
    if (defence.userId != GetMainPlayer()->GetUserId()) return nullptr;
    for (const auto& entry : Message::entries(defence.heroes, defence.count))
        if (const T_HeroInfo* row = heroTables().GetHeroInfo(entry.kind); row && row->Mark == family)
            return &entry;
    return nullptr;
}

const NewRacingEnemyInfoXData* Player_Racing::GetRacingEnemyPetInfo(int64_t enemy) const {
    for (const MSG_RESP_NEW_RACING_INFO_XDATA& message : extras)
        for (const NewRacingEnemyInfoXData& one : Message::entries(message.enemies, message.count))
            if (one.userId == enemy) return &one;
    return nullptr;
}

NewRacingEnemyInfo Player_Racing::GetRacingEnemyInfo() const {
    for (const NewRacingEnemyInfo& enemy : Message::entries(info.enemies, info.enemyCount))
        if (enemy.userId == battle.enemy) return enemy;
    return {};
}

void Player_Racing::UpdateRacingHero(MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup) {
    RequestUpdateRacingHero(lineup);
    UpdateRacingDefHeroPos(lineup);
}

void Player_Racing::UpdateRacingDefHeroPos(const MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup) {
    defence = {.userId = GetMainPlayer()->GetUserId()};
    for (const RacingHero& slot : Message::entries(lineup.heroes, lineup.count)) {
        const Hero* hero = GetMainPlayer()->GetHeroById(slot.hero);
        if (!hero) continue;
        auto& entry = defence.heroes[defence.count++];
        entry.kind = hero->GetBaseID();
        entry.level = slot.level;
        entry.cell = slot.cell;
        entry.skillLevel = slot.skillLevel;
        entry.talent = slot.talent;
        if (const Hero* pet = hero->companion) {
            entry.petKind = pet->GetBaseID();
            entry.petLevel = uint16_t(pet->GetLvl());
            entry.petSkillExp = pet->GetSkillExp();
        }
    }
}

void InstallRacing() {
    HomeNews::on(News::Race, {.waits = [] {
                     const Player* player = GetMainPlayer();
                     return player->racingNum > 0 && player->CheckRacingTime(WithoutTelling);
                 }});
    Messages::on<MSG_RESP_NEW_RACING_INFO_XDATA>([](auto& m) { playerRacing->extras.push_back(m); });
    Messages::on<MSG_RESP_NEW_RACING_DEFEND_LINEUP>([](auto& m) { playerRacing->defence = m; });
    Messages::on<MSG_RESP_RACINRANK>([](auto& m) { playerRacing->rank = m.rank; });
    Messages::on<MSG_RESP_FRONT_RANK>([](auto& m) { playerRacing->fronts[m.board] = m; });
}
