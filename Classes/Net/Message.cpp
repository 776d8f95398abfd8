#include "Classes/Net/Message.h"

Message::Message(std::span<const uint8_t> frame) : m_length(std::min(frame.size(), MaxMessage)) {
    std::memcpy(m_bytes, frame.data(), m_length);
}
