#include "Classes/Logic/Player/SceneSkins.h"

#include <algorithm>

#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"

PerAccount<SceneSkins> sceneSkins{PlayerHub::Clear::SceneSkins};

const SceneSkin* SceneSkins::GetSceneSkinInfo(int32_t id) const {
    for (const SceneSkin& skin : Message::entries(m_record.skins, m_record.count))
        if (skin.id == id) return &skin;
    return nullptr;
}

void SceneSkins::update(float seconds) {
    const int32_t passed = int32_t(seconds + 0.5f);
    for (size_t i = 0; i < m_record.count; ++i)
        if (SceneSkin& skin = m_record.skins[i]; skin.owned && !skin.permanent)
            skin.secondsLeft = std::max(skin.secondsLeft - passed, 0);
}

void SceneSkins::Server_RespSceneSkinInfo(const MSG_RESP_SCENESKININFO& message) {
    m_record = message;
    m_record.count = std::min(m_record.count, uint16_t(std::size(m_record.skins)));
    GetMainPlayer()->SetSceneSkinId(m_record.current);
}

void SceneSkins::Server_RespUpdateSceneSkin(const MSG_RESP_UPDATESCENESKIN& message) {
    GetMainPlayer()->SetSceneSkinId(message.skin);
}

void SceneSkins::Server_RespSwitchSceneSkin(const MSG_RESP_SWITCHSCENESKIN& message) {
    GetMainPlayer()->SetSceneSkinId(message.skin);
}

void SceneSkins::Server_RespExchangeSceneSkin(const MSG_RESP_EXCHANGESCENESKIN& message) {
    if (message.error) return;
    const SceneSkin& bought = message.skin;
    SceneSkin* end = m_record.skins + m_record.count;
    SceneSkin* place =
        std::find_if(m_record.skins, end, [&](const SceneSkin& s) { return s.id == bought.id; });
    if (place != std::end(m_record.skins)) {  // false: the record is full
        *place = bought;
        if (place == end) ++m_record.count;
    }
    GetMainPlayer()->SetSceneSkinId(bought.id);
}

void RequestExchangeSceneSkin(int32_t skin, bool forGood) {
    auto m = request<MSG_REQUEST_EXCHANGESCENESKIN>();
    m.skin = skin;
    m.forGood = forGood;
    m.one = 1;
    sendOnce(m);
}

void RequestSwitchSceneSkin(int32_t skin) { send(request(3705, skin)); }
