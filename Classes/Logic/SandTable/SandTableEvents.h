// Surprises at the sand table: a mark on a field, a chest of three boxes, a pedlar's shop, and a boss against
// whom friends can help. Chest, shop and boss last for a limited time, which also runs while the map is
// closed.
#pragma once

#include <map>
#include <memory>

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Platform/base/Signal.h"

class PlayerMsgCache;
class PuzzlePlayer;
class SandTableField;

class SandTableEvents {
public:
    explicit SandTableEvents(PuzzlePlayer& owner) : m_owner(owner) {}
    // Called once, when the game starts. `cache` stores messages that have to wait.
    void listen(PlayerMsgCache& cache);

    // The hero has found surprises. Value: flags of MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER.
    static inline Signal<uint8_t> found;
    static inline Signal<const MSG_RESP_CHESTOPEN&> chestOpened;
    static inline Signal<> shopChanged;
    static inline Signal<const MSG_RESP_SAND_TABLE_BATTLE_RESULT&> bossFell;
    // The list of friends who can help, or how long they rest, has changed.
    static inline Signal<> helpersChanged;
    static inline Signal<> attacksChanged;      // the number of free attacks on the boss has changed
    static inline Signal<int64_t> lineupKnown;  // a friend's line-up has arrived

    void Clear();
    void update(float seconds);

    // Marks the fields that have a surprise or a chest.
    void UpdateAdvancedEvent();
    // Shows above a chest how many of its boxes are still closed.
    void UpdateAdvancedEventTip(const SandTableField& field);

    // --- The chest
    const ChestInfo& chest() const { return m_record.chests[0]; }
    float chestSeconds() const { return m_chestSeconds; }  // seconds until the chest disappears
    // The player's answer whether a new chest replaces the current chest.
    void ReplaceOldChest(bool replace);

    // --- The shop
    bool HasSandTableShopEvent() const;  // whether the shop is open, and still has goods
    std::span<const SandTableGoods> goods() const { return Message::entries(m_shop.goods, m_shop.count); }
    void markSold(size_t goods);                         // `goods`: an index in `goods()`
    float shopSeconds() const { return m_shopSeconds; }  // seconds until the shop closes
    void ReplaceOldShop();  // takes the new shop that was found, in place of the current shop

    // --- The boss
    const MSG_RESP_SANDTABLEADVANCEDEVENT::Boss& boss() const { return m_record.boss; }
    float bossSeconds() const { return m_bossSeconds; }  // seconds until the boss leaves
    // Seconds until the player gets another free attack.
    float attackSeconds() const { return m_attackSeconds; }
    // Called when an attack is requested, with the id of the friend who helps, or 0.
    void ConfirmAttackBoss(int64_t helper);
    // The friends who can help, and the seconds until `helper` can do so again.
    std::vector<SandTableFriend> GetInvitedFriend() const;
    float secondsToHelp(int64_t helper) const;
    // A friend's line-up; empty until it was requested and has arrived.
    CHeroTeamMgr::FriendTeam GetFrdLine(int64_t helper) const;

private:
    void listenForBoss();
    bool isKnown() const { return m_known; }
    void Server_RespInitAdvancedEvent(const MSG_RESP_SANDTABLEADVANCEDEVENT& message);
    void Server_RespUpdateAdvancedEvent(const MSG_RESP_UPDATEADVANCEDEVENT& message);
    void Server_RespUpdateChestInfo(const MSG_RESP_UPDATECHESTINFO& message);
    void Server_RespChestOpen(const MSG_RESP_CHESTOPEN& message);
    void Server_RespUpdateShopInfo(const MSG_RESP_UPDATERANDOMSHOPINFO& message);
    void Server_RespEventTrigger(const MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER& message);
    void Server_RespUpdateBossInfo(const MSG_RESP_UPDATESANDTABLEBOSSINFO& message);
    void Server_RespSandTableBattleResult(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& message);
    void _updateChest(const ChestInfo& chest);  // shows, changes or removes the chest
    void dropChest();                           // removes the chest
    void _checkTrigger(float seconds);          // announces `m_trigger` when nothing else is shown
    // The player has left a battle against the boss, whose health is now `hp`.
    void bossFought(int hp, int maxHP);

    PuzzlePlayer& m_owner;
    bool m_known = false;  // the server has sent `m_record`. Changes that arrive before it are ignored.
    MSG_RESP_SANDTABLEADVANCEDEVENT m_record{};
    MSG_RESP_UPDATERANDOMSHOPINFO m_shop{};
    float m_chestSeconds = 0, m_shopSeconds = 0, m_bossSeconds = 0, m_attackSeconds = 0;

    // A surprise that was found while a reward was still shown.
    MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER m_trigger{};
    float m_triggerDelay = 0;  // seconds until the game tries again to announce `m_trigger`; 0: it doesn't

    MSG_RESP_SANDTABLEBOSSATTACKFRIENDINFO m_friends{};
    std::map<int64_t, float> m_rests;  // seconds until a friend can help again
    std::map<int64_t, MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO> m_lineups;
    std::map<int64_t, MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO_EX> m_lineupExtras;
};
