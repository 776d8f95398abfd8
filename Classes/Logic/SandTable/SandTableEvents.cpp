#include "Classes/Logic/SandTable/SandTableEvents.h"

#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Screens.h"

namespace {

constexpr float AfterReward = 0.6f;  // seconds until a surprise is announced
constexpr ChestInfo NoChest{.cell = -1};

void countDown(float& left, float seconds) { left = std::max(left - seconds, 0.f); }

// Surprises and chests appear where an event or guards were.
bool canHaveMark(const SandTableField& field) {
    return field.GetType() == SandTableField::Event || field.GetType() == SandTableField::Monster;
}

// Describes a friend's hero by his entry in `lineup`. `extras`: his bonuses; null if they haven't arrived.
template <class Entry>
HeroSpec specOf(const Entry& entry, const MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO& lineup,
                const MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO_EX* extras) {
    HeroSpec spec{.kind = entry.kind, .id = entry.id, .talent = entry.talent};
    spec.exp = entry.exp;
    spec.skillExp = entry.skillExp;
    for (const auto& pet : Message::entries(lineup.pets, lineup.petCount))
        if (pet.hero == entry.id) spec.pet = {.kind = pet.kind, .id = pet.kind};
    if (!extras) return spec;
    for (const auto& extra : Message::entries(extras->heroes, extras->count)) {
        if (extra.hero != entry.id) continue;
        spec.fateLevel = extra.fateLevel;
        spec.protectorLevel = extra.protectorLevel;
        std::copy(std::begin(extra.skin), std::end(extra.skin), spec.skin.begin());
    }
    return spec;
}

}  // namespace

void SandTableEvents::Clear() {
    m_known = false;
    m_record = {};
    m_record.cell = -1;
    m_record.chests[0] = NoChest;
    m_shop = {};
    m_chestSeconds = m_shopSeconds = m_bossSeconds = m_attackSeconds = m_triggerDelay = 0;
    m_trigger = {};
    m_friends = {};
    m_rests.clear();
    m_lineups.clear();
    m_lineupExtras.clear();
}

void SandTableEvents::update(float seconds) {
    if (m_chestSeconds > 0) {
        countDown(m_chestSeconds, seconds);
        if (m_chestSeconds == 0) dropChest();
    }
    if (m_shopSeconds > 0) {
        countDown(m_shopSeconds, seconds);
        if (m_shopSeconds == 0) {
            m_shop.count = 0;
            shopChanged();
        }
    }
    countDown(m_bossSeconds, seconds);
    countDown(m_attackSeconds, seconds);
    for (auto& [user, rest] : m_rests) countDown(rest, seconds);
    _checkTrigger(seconds);
}

void SandTableEvents::Server_RespInitAdvancedEvent(const MSG_RESP_SANDTABLEADVANCEDEVENT& message) {
    m_record = message;
    m_known = true;
    if (!m_record.hasChest) m_record.chests[0] = NoChest;
    m_chestSeconds = float(chest().seconds);
    m_shop.count = m_record.goodsCount;
    std::copy(std::begin(m_record.goods), std::end(m_record.goods), m_shop.goods);
    m_shopSeconds = m_shop.count ? float(m_record.shopSeconds) : 0;
    m_bossSeconds = float(m_record.boss.seconds);
    m_attackSeconds = float(m_record.boss.attackSeconds);
}

// --- Marks on the fields

void SandTableEvents::UpdateAdvancedEvent() {
    const auto markOn = [this](int cell) {
        if (cell == m_record.cell && !m_record.done) return SandTableField::Surprise;
        return m_record.hasChest && cell == chest().cell ? SandTableField::Chest : SandTableField::NoMark;
    };
    for (const auto& [cell, field] : m_owner.fields()) {
        if (!canHaveMark(*field)) continue;
        field->SyncAdvancedEvent(markOn(cell));
        UpdateAdvancedEventTip(*field);
    }
    // If the hero's own field has a mark, he covers it. So the field is selected, unless another one is.
    const SandTableField* here = m_owner.GetField(m_owner.GetHeroCellID());
    const GameObject* picked = m_owner.GetPickedObject();
    if (here && here->mark() != SandTableField::NoMark && (!picked || picked == here))
        m_owner.PickUpMapCell(here->cell());
}

void SandTableEvents::UpdateAdvancedEventTip(const SandTableField& field) {
    if (!field.GetNode() || field.mark() != SandTableField::Chest) return;
    NodeTips::showCount(field.GetNode(), Tip::Count, ChestInfo::Boxes - chest().opened());
}

void SandTableEvents::Server_RespUpdateAdvancedEvent(const MSG_RESP_UPDATEADVANCEDEVENT& m) {
    if (!isKnown()) return;
    m_record.cell = m.cell;
    m_record.done = m.done;
    UpdateAdvancedEvent();
}

void SandTableEvents::Server_RespEventTrigger(const MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER& m) {
    using Found = MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER;
    if (Screens::isShown("GetRewardFrame")) {
        m_trigger = m;
        m_triggerDelay = AfterReward;
        return;
    }
    const bool hasOne = m.result == Found::HasOne;
    if (hasOne && m.kinds & Found::Chest) return Alerts::ask(AlertReplaceChest);
    if (hasOne && m.kinds & Found::Shop) return Alerts::ask(AlertReplaceShop);
    found(m.kinds);
}

void SandTableEvents::_checkTrigger(float seconds) {
    if (m_triggerDelay <= 0) return;
    m_triggerDelay -= seconds;
    if (m_triggerDelay > 0) return;
    m_triggerDelay = AfterReward;  // if something else is shown now, tries again after this time
    if (Screens::isShown("GetRewardFrame") || !m_owner.CanMsgExcute()) return;
    m_triggerDelay = 0;
    if (m_trigger.kinds) Server_RespEventTrigger(std::exchange(m_trigger, {}));
}

// --- The chest

void SandTableEvents::dropChest() {
    m_record.hasChest = 0;
    m_chestSeconds = 0;
    SandTableField* field = m_owner.GetField(chest().cell);
    if (field && field->mark() == SandTableField::Chest) field->SyncAdvancedEvent(SandTableField::NoMark);
}

void SandTableEvents::_updateChest(const ChestInfo& news) {
    SandTableField* field = m_owner.GetField(news.cell);
    if (!field || !canHaveMark(*field)) return;
    const bool isEmpty = news.status == ChestInfo::Empty || news.opened() == ChestInfo::Boxes;
    if (isEmpty || news.status == ChestInfo::Replaced) return dropChest();
    if (news.status != ChestInfo::Offered) return;
    if (m_record.hasChest && chest().cell != news.cell) dropChest();
    m_record.hasChest = 1;
    m_record.chests[0] = news;
    m_chestSeconds = float(news.seconds);
    field->SyncAdvancedEvent(SandTableField::Chest);
    UpdateAdvancedEventTip(*field);
}

void SandTableEvents::Server_RespUpdateChestInfo(const MSG_RESP_UPDATECHESTINFO& message) {
    if (!isKnown()) return;
    const ChestInfo& news = message.chest;
    const bool isOffered = news.status == ChestInfo::Offered;
    if (isOffered && news.cell == m_record.cell) m_record.done = 1;
    _updateChest(news);
    // If a notice is shown or waits, the player opens the chest from that notice.
    const bool hasNotice = Screens::isShown("STAlertFrame") || m_triggerDelay > 0;
    if (isOffered && news.seconds && !hasNotice) Screens::show("ST_StreasureChestFrame");
}

void SandTableEvents::ReplaceOldChest(bool replace) {
    if (!replace) return RequestAdvancedEventTrigger(TriggerKeepChest);
    const int cell = chest().cell;
    dropChest();
    RequestAdvancedEventTrigger(TriggerNewChest, cell);
}

void SandTableEvents::Server_RespChestOpen(const MSG_RESP_CHESTOPEN& m) {
    ChestInfo& chest = m_record.chests[0];
    if (m.result == m.Opened && m.box < std::size(chest.boxes)) {
        chest.boxes[m.box] = {.opened = 1, .item = m.item, .count = m.count};
        if (chest.opened() == ChestInfo::Boxes) {
            chest.status = ChestInfo::Empty;
            _updateChest(chest);
        } else if (const SandTableField* field = m_owner.GetField(chest.cell)) {
            UpdateAdvancedEventTip(*field);
        }
    }
    chestOpened(m);
}

// --- The shop

bool SandTableEvents::HasSandTableShopEvent() const {
    const auto all = goods();
    return m_shopSeconds > 0 &&
           std::any_of(all.begin(), all.end(), [](const auto& one) { return one.isThere() && !one.sold; });
}

void SandTableEvents::markSold(size_t goods) { m_shop.goods[goods].sold = 1; }

void SandTableEvents::Server_RespUpdateShopInfo(const MSG_RESP_UPDATERANDOMSHOPINFO& message) {
    if (!isKnown()) return;
    m_shop = message;
    shopChanged();
}

void SandTableEvents::ReplaceOldShop() {
    m_shop.count = 0;
    m_shopSeconds = 0;
    RequestAdvancedEventTrigger(TriggerNewShop);
}

// --- The boss

void SandTableEvents::Server_RespUpdateBossInfo(const MSG_RESP_UPDATESANDTABLEBOSSINFO& m) {
    m_record.boss.seconds = m.seconds;
    m_record.boss.id = m.boss;
    m_record.boss.maxHP = m.maxHP;
    m_record.boss.hp = m.hp;
    m_bossSeconds = float(m.seconds);
    if (!m.boss) {
        m_lineups.clear();
        m_lineupExtras.clear();
    }
    NC::Notify(NC::TableBossChanged);
}

void SandTableEvents::ConfirmAttackBoss(int64_t helper) {
    if (m_record.boss.attacks) --m_record.boss.attacks;
    if (helper > 0) m_rests[helper] = SandTableRules::HelperRestSeconds;
    helpersChanged();
}

void SandTableEvents::Server_RespSandTableBattleResult(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& m) {
    if (m.won == 1 && m.kind == m.Boss) bossFell(m);
}

std::vector<SandTableFriend> SandTableEvents::GetInvitedFriend() const {
    const auto friends = Message::entries(m_friends.friends, m_friends.count);
    return {friends.begin(), friends.end()};
}

float SandTableEvents::secondsToHelp(int64_t helper) const {
    auto rest = m_rests.find(helper);
    return rest == m_rests.end() ? 0 : rest->second;
}

CHeroTeamMgr::FriendTeam SandTableEvents::GetFrdLine(int64_t helper) const {
    CHeroTeamMgr::FriendTeam team;
    const auto found = m_lineups.find(helper);
    if (found == m_lineups.end()) return team;
    const auto& lineup = found->second;
    const auto extras = m_lineupExtras.find(helper);
    const auto* bonuses = extras == m_lineupExtras.end() ? nullptr : &extras->second;
    for (const auto& entry : Message::entries(lineup.heroes, lineup.heroCount)) {
        Hero* hero = specOf(entry, lineup, bonuses).make();
        if (!hero) continue;  // the tables don't have this kind of hero
        hero->lineup = entry.lineup;
        team.emplace_back(hero, [](Hero* gone) {
            GameObjectManager::Instance()->DestoryObject(gone->companion);
            GameObjectManager::Instance()->DestoryObject(gone);
        });
    }
    return team;
}

// --- Messages of the server, and the player's answers to alerts

void SandTableEvents::listen(PlayerMsgCache& cache) {
    // These messages wait while the hero walks.
    const auto isFree = [this] { return m_owner.CanMsgExcute(); };
    cache.on<MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER>(PlayerMsgCache::All, isFree,
                                                      [this](auto& m) { Server_RespEventTrigger(m); });
    cache.on<MSG_RESP_UPDATECHESTINFO>(PlayerMsgCache::All, isFree,
                                       [this](auto& m) { Server_RespUpdateChestInfo(m); });
    cache.on<MSG_RESP_UPDATEADVANCEDEVENT>(PlayerMsgCache::Last, isFree,
                                           [this](auto& m) { Server_RespUpdateAdvancedEvent(m); });
    cache.on<MSG_RESP_UPDATERANDOMSHOPINFO>(
        PlayerMsgCache::Last, isFree, [this](auto& m) { Server_RespUpdateShopInfo(m); },
        [this](auto& m) {
            if (isKnown()) m_shopSeconds = float(m.seconds);
        });
    cache.on<MSG_RESP_SAND_TABLE_BATTLE_RESULT>(
        PlayerMsgCache::All, isFree, [this](auto& m) { Server_RespSandTableBattleResult(m); },
        SandTableBattles::Server_RespSandTableBattleResult);

    Messages::on<MSG_RESP_SANDTABLEADVANCEDEVENT>([this](auto& m) { Server_RespInitAdvancedEvent(m); });
    Messages::on<MSG_RESP_CHESTOPEN>([this](auto& m) { Server_RespChestOpen(m); });
    Alerts::ok(AlertReplaceChest, [this](const AlertArgs&) { ReplaceOldChest(true); });
    Alerts::closeButton(AlertReplaceChest, [this](const AlertArgs&) { ReplaceOldChest(false); });
    Alerts::ok(AlertReplaceShop, [this](const AlertArgs&) { ReplaceOldShop(); });
    listenForBoss();
}

void SandTableEvents::listenForBoss() {
    Messages::on<MSG_RESP_UPDATESANDTABLEBOSSINFO>([this](auto& m) { Server_RespUpdateBossInfo(m); });
    Messages::on<MSG_RESP_ADDATTACKBOSSNUM>([this](auto& m) {
        m_record.boss.attacks = m.attacks;
        m_attackSeconds = float(m.seconds);
        attacksChanged();
    });
    Messages::on<MSG_RESP_SANDTABLEBOSSATTACKFRIENDINFO>([this](auto& m) {
        m_friends = m;
        m_rests.clear();
        for (const SandTableFriend& helper : GetInvitedFriend()) m_rests[helper.user] = float(helper.wait);
        helpersChanged();
    });
    Messages::on<MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO>([this](auto& m) {
        m_lineups[m.user] = m;
        lineupKnown(m.user);
    });
    Messages::on<MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO_EX>(
        [this](auto& m) { m_lineupExtras[m.user] = m; });
    CHeroTeamMgr::Instance()->modes.friendTeam = [this](int64_t user) { return GetFrdLine(user); };
    NC::AddListener(NC::TableBossFought, this, &SandTableEvents::bossFought);
}

void SandTableEvents::bossFought(int hp, int maxHP) {
    if (maxHP <= 0 || hp < 0) return;
    m_record.boss.hp = hp;
    m_record.boss.maxHP = maxHP;
}
