// The looks of the home hill that the player owns, some of them for a time only.
#pragma once

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/Message.h"

struct MSG_RESP_EXCHANGESCENESKIN;
struct MSG_RESP_SWITCHSCENESKIN;
struct MSG_RESP_UPDATESCENESKIN;

struct SceneSkin {
    int32_t id;
    int32_t secondsLeft;
    uint8_t owned;
    uint8_t permanent;  // no time runs
    uint8_t spare[2];
};

struct MSG_RESP_SCENESKININFO {
    Head<MSG_RESP_SCENESKININFO, 3701> head;
    int32_t current;
    int64_t userId;
    uint8_t spare16[8];
    SceneSkin skins[50];
    uint16_t count;
    uint8_t spare626[6];
};
static_assert(sizeof(MSG_RESP_SCENESKININFO) == 632);

class SceneSkins {
public:
    // The record as it came, with a count that its list holds.
    const MSG_RESP_SCENESKININFO& GetMsgSkinInfo() const { return m_record; }
    // Null for a skin that isn't owned.
    const SceneSkin* GetSceneSkinInfo(int32_t id) const;
    void update(float seconds);

    void Server_RespSceneSkinInfo(const MSG_RESP_SCENESKININFO& message);
    void Server_RespUpdateSceneSkin(const MSG_RESP_UPDATESCENESKIN& message);
    void Server_RespSwitchSceneSkin(const MSG_RESP_SWITCHSCENESKIN& message);
    void Server_RespExchangeSceneSkin(const MSG_RESP_EXCHANGESCENESKIN& message);

private:
    MSG_RESP_SCENESKININFO m_record{{}};
};

extern PerAccount<SceneSkins> sceneSkins;

// For its paint, or for a single thing.
void RequestExchangeSceneSkin(int32_t skin, bool forPaint);
void RequestSwitchSceneSkin(int32_t skin);
