#include "Classes/Net/NetCenter/ChatMessages.h"

void RequestChat(uint8_t channel, const std::string& text, int64_t target, ChatContent kind) {
    auto m = request<MSG_REQUEST_SOCIAL_CHAT>(1121);
    m.guild = -1;
    m.channel = channel;
    m.kind = kind;
    setText(m.text, text);
    if (channel == MSG_REQUEST_SOCIAL_CHAT::Private) m.target = target;
    send(m);
}

void RequestGetWorldChat(int32_t channel) { send(request(1013, channel)); }
