#include "Classes/Logic/GuildBoss/GuildBoss.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"
#include "engine/base/Time.h"

PerAccount<GuildBoss> playerGuildBoss{PlayerHub::Clear::GuildBoss};

namespace {

constexpr int Day = 86'400;  // seconds

enum : uint32_t {
    TextLevelTooLow = 36121,
    TextNotAllowed = 36149,
    TextSlotTaken = 34718,
    TextNotOpened = 34724
};

// Returns the time in `seconds` seconds from now, in milliseconds; 0 if `seconds` isn't above 0.
double timeAfter(int64_t seconds) { return seconds > 0 ? engine::Time::now() + double(seconds) * 1000 : 0; }
int64_t secondsUntil(double end) {
    return int64_t(std::max(std::ceil((end - engine::Time::now()) / 1000), 0.0));
}

// The sum of a record's HP. Its count may be higher than the number of its values.
template <class List>
int64_t sumOf(const List& hp, int count, int32_t onlyHP) {
    if (count == 1) return std::max(onlyHP, 0);
    int64_t sum = 0;
    for (int32_t each : Message::entries(hp, count)) sum += std::max(each, 0);
    return sum;
}

// Reports a used spell or buff, except in guides, which the server doesn't count.
void report(E_BattleLoss kind, uint16_t id) {
    if (!StepManager::Instance()->IsRunning()) RequesBattleLosing(kind, id);
}

// The guild's spells, which can be used once in each battle, with their levels.
std::map<uint16_t, int> spellLevels() {
    std::map<uint16_t, int> levels;
    for (uint8_t spell : guildTables().guildSpells()) levels[spell] = 1;
    return levels;
}

}  // namespace

// --- State

GuildBoss::State GuildBoss::state() const {
    if (!m_known) return NotKnown;
    if (m_info.boss && fightLeft() > 0 && health() > 0) return Fights;
    return isDone(Single) && isDone(Pair) ? BothDone : Nobody;
}

const T_ConsortiaBoss* GuildBoss::boss() const { return guildTables().GetConsortiaBossInfo(m_info.boss); }
int64_t GuildBoss::health() const { return sumOf(m_info.hp, m_info.hpCount, m_info.onlyHP); }

int32_t GuildBoss::healthOf(size_t unit) const {
    if (m_info.hpCount == 1) return unit ? 0 : m_info.onlyHP;
    return unit < std::size(m_info.hp) ? m_info.hp[unit] : 0;
}

int64_t GuildBoss::fightLeft() const { return secondsUntil(m_fightEnds); }
int64_t GuildBoss::restLeft() const { return secondsUntil(m_restEnds); }
int64_t GuildBoss::openingRest(int type) const {
    return m_info.restingType == type ? secondsUntil(m_openingRestEnds) : 0;
}

// True in the first minutes of the planned half hour, if the boss has to wait for the end of the pause.
bool GuildBoss::isPlannedNow(int type) const {
    const int now = int(GetMainPlayer()->GetServerTime() % Day), begins = slot(type) * SlotSeconds;
    return planned(type) && now >= begins && now < begins + BossPause && openingRest(type) > 0;
}

int64_t GuildBoss::untilTomorrow() { return Day - GetMainPlayer()->GetServerTime() % Day; }

// --- Starting a boss

bool GuildBoss::mayDecide() { return Guild::isManager(); }

bool GuildBoss::isLevelHighEnough(const T_ConsortiaBoss& boss) { return boss.comesTo(Guild::record().level); }

bool GuildBoss::allowsPairs() {
    return std::ranges::any_of(guildTables().guildBosses(), [](const T_ConsortiaBoss& boss) {
        return boss.Type == Pair && isLevelHighEnough(boss);
    });
}

uint32_t GuildBoss::refusal(const T_ConsortiaBoss& boss) {
    if (!mayDecide()) return TextNotAllowed;
    if (!isLevelHighEnough(boss)) return TextLevelTooLow;
    return Guild::record().wealth < boss.CostMoney ? Texts::ClubTooPoor : 0;
}

int GuildBoss::nextSlot(uint32_t serverTime) {
    constexpr int slotMinutes = SlotSeconds / 60;
    const int minutes = int(serverTime % Day) / 60;
    return (minutes + slotMinutes - 1) / slotMinutes % SlotsADay;
}

std::string GuildBoss::slotText(int slot) {
    return engine::formatText("%02d:%d0", slot / 2, slot % 2 ? 3 : 0);
}

// --- Battles

HeroIds GuildBoss::heroes() {
    return UserLocalData::Instance()->fighters(LocalGuildBoss, MostHeroes, UserLocalData::OneOfAFamily);
}

void GuildBoss::EnterConsortiaBoss(bool paid) {
    if (!Battles::setOut({BattleGuildBoss, DungePlayer::Instance(), Battles::NoWayBack})) return;
    Interlude::whenCovered([] { Screens::close("ConsortiaBossFrame", false); });
    RequestEnterConsortiaBoss(paid, heroes());
}

void GuildBoss::Server_RespEnterConsortiaBoss(const MSG_RESP_ENTERCONSORTIABOSS& m) {
    if (!Battles::answered(BattleGuildBoss)) return;
    // The boss was beaten meanwhile, or has left.
    if (!sumOf(m.hp, m.count, m.onlyHP)) {
        Battles::giveUp();
        if (!Guild::isMember()) return;  // the player has left or was removed meanwhile
        Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.bossOpen = 0; });
        return Screens::showAgain("ConsortiaBossFrame");
    }
    Player* player = GetMainPlayer();
    player->ClearBattleObj();
    for (int32_t hero : heroes()) player->battleSet.heroes.push_back(uint32_t(hero));
    DungePlayer::Instance()->Server_RespEnterConsortiaBoss(m);
}

void GuildBoss::StartEnterTime() { m_restEnds = timeAfter(AttackRest); }

void GuildBoss::Server_RespConsortiaBossInfo(const MSG_RESP_CONSORTIABOSSINFOEX& message) {
    m_info = message;
    m_known = true;
    m_fightEnds = m_info.boss ? timeAfter(m_info.seconds) : 0;
    m_openingRestEnds = timeAfter(m_info.restSeconds);
}

void InstallGuildBoss() {
    GuildBoss* boss = &*playerGuildBoss;
    GuildNews::left.listen([=] { *boss = {}; });
    Battles::ended.listen([=](const Battles::Fought& battle, uint8_t) {
        if (battle.type == BattleGuildBoss) boss->StartEnterTime();
    });
    Messages::on(*boss, &GuildBoss::Server_RespEnterConsortiaBoss);
    Messages::on<MSG_CENTERSERVER_OPENCONSORTIABOSS>([](auto& m) {
        if (m.result == m.NotOpened) say(TextNotOpened);
    });
    Messages::on<MSG_RESP_CONSORTIA_BOSS_SET_TIMEREX>([](auto& m) {
        if (m.result == m.SlotTaken) say(TextSlotTaken);
    });
    BattleHub::get().modes[StateGuildBoss].spells = {
        .levels = spellLevels, .used = [](uint16_t spell) { report(UsedGuildSpell, spell); }};
    // The guild's buffs can be used in other modes, too. This reports them in every mode.
    BattleHub::get().buffUsed = [](int32_t buff) { report(UsedBuff, uint16_t(buff)); };
}
