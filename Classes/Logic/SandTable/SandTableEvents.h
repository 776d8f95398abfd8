// What surprises the player at the sand table: something that waits on a field, a chest of three boxes, a
// pedlar who sells it, and a boss whom friends help to fight. All of it lasts for a while, also when the map
// is closed.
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
    void listen(PlayerMsgCache& cache);

    static inline Signal<uint8_t> found;  // flags of MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER
    static inline Signal<const MSG_RESP_CHESTOPEN&> chestOpened;
    static inline Signal<> shopChanged;
    static inline Signal<const MSG_RESP_SAND_TABLE_BATTLE_RESULT&> bossFell;
    static inline Signal<> helpersChanged, attacksChanged;
    static inline Signal<int64_t> lineupKnown;  // of a friend

    void Clear();
    void update(float seconds);

    // Marks the fields where something is.
    void UpdateAdvancedEvent();
    void UpdateAdvancedEventTip(const SandTableField& field);

    // --- The chest
    const ChestInfo& chest() const { return m_record.chests[0]; }
    float chestSeconds() const { return m_chestSeconds; }
    // Its place goes to the new one, or the old one stays.
    void ReplaceOldChest(bool replace);

    // --- The pedlar's goods
    bool HasSandTableShopEvent() const;
    std::span<const SandTableGoods> goods() const { return Message::entries(m_shop.goods, m_shop.count); }
    void markSold(size_t goods);
    float shopSeconds() const { return m_shopSeconds; }
    void ReplaceOldShop();

    // --- The boss
    const MSG_RESP_SANDTABLEADVANCEDEVENT::Boss& boss() const { return m_record.boss; }
    float bossSeconds() const { return m_bossSeconds; }
    float attackSeconds() const { return m_attackSeconds; }  // until there is one more free attack
    // An attack begins, with a friend's help or without (0).
    void ConfirmAttackBoss(int64_t helper);
    // Who would help; how long each has to rest first.
    std::vector<SandTableFriend> GetInvitedFriend() const;
    float secondsToHelp(int64_t helper) const;
    // Empty for a friend whose line-up hasn't been asked for.
    CHeroTeamMgr::FriendTeam GetFrdLine(int64_t helper) const;

private:
    bool isKnown() const { return m_known; }
    void Server_RespInitAdvancedEvent(const MSG_RESP_SANDTABLEADVANCEDEVENT& message);
    void Server_RespUpdateAdvancedEvent(const MSG_RESP_UPDATEADVANCEDEVENT& message);
    void Server_RespUpdateChestInfo(const MSG_RESP_UPDATECHESTINFO& message);
    void Server_RespChestOpen(const MSG_RESP_CHESTOPEN& message);
    void Server_RespUpdateShopInfo(const MSG_RESP_UPDATERANDOMSHOPINFO& message);
    void Server_RespEventTrigger(const MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER& message);
    void Server_RespUpdateBossInfo(const MSG_RESP_UPDATESANDTABLEBOSSINFO& message);
    void Server_RespSandTableBattleResult(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& message);
    void _updateChest(const ChestInfo& chest);
    void _checkTrigger(float seconds);
    void dropChest();

    PuzzlePlayer& m_owner;
    bool m_known = false;
    MSG_RESP_SANDTABLEADVANCEDEVENT m_record{};
    MSG_RESP_UPDATERANDOMSHOPINFO m_shop{};
    float m_chestSeconds = 0, m_shopSeconds = 0, m_bossSeconds = 0, m_attackSeconds = 0;

    // What was found while the player still looked at a reward.
    MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER m_trigger{};
    float m_triggerDelay = 0;

    MSG_RESP_SANDTABLEBOSSATTACKFRIENDINFO m_friends{};
    std::map<int64_t, float> m_rests;  // by friend
    std::map<int64_t, MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO> m_lineups;
    std::map<int64_t, MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO_EX> m_lineupExtras;
};
