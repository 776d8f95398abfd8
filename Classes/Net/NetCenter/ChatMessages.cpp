#include "Classes/Net/NetCenter/ChatMessages.h"

void RequestChat(MSG_REQUEST_SOCIAL_CHAT::Channel channel, const std::string& text, int64_t target,
                 ChatContent kind) {
    auto m = request<MSG_REQUEST_SOCIAL_CHAT>(1121);
    m.guild = -1;
    m.channel = channel;
    m.kind = kind;
    setText(m.text, text);
    if (channel == MSG_REQUEST_SOCIAL_CHAT::Private) m.target = target;
    send(m);
}

void RequestGetWorldChat(MSG_REQUEST_SOCIAL_CHAT::Channel channel) { send(request(1013, int32_t(channel))); }
