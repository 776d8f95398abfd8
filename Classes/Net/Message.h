// The shapes of everything that goes over the wire: packed little-endian records of at most 1,024 bytes.
//
// A record is a plain struct. Its fields stand at their natural places; wrap one whose fields don't in
// `#pragma pack(push, 1)`. Say its size with a static_assert, and its message id in a comment.
//
//     struct MSG_REQUEST_PING { MsgHead head; uint32_t sequence; int32_t building; };   // 1344
//     auto m = request<MSG_REQUEST_PING>(1344);
//     m.building = 3;
//     send(m);
#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/Utf8.h"

struct MsgHead {
    uint16_t length;  // of the whole message
    uint16_t id;
};

inline constexpr size_t MaxMessage = 1024;

template <class Record>
concept MessageRecord = std::is_trivially_copyable_v<Record> && sizeof(Record) <= MaxMessage &&
                        sizeof(Record) >= sizeof(MsgHead);

// A frame as it arrived, padded with zeros: every record can be read from it, whatever its true length.
class Message {
public:
    // Longer frames are cut; the socket lets none through.
    explicit Message(std::span<const uint8_t> frame);
    template <MessageRecord Record>
    explicit Message(const Record& record)
        : Message({reinterpret_cast<const uint8_t*>(&record), sizeof record}) {}

    uint16_t id() const { return as<MsgHead>().id; }
    // What really arrived. Only a record too short to name what it is about is dropped.
    size_t length() const { return m_length; }
    const uint8_t* bytes() const { return m_bytes; }

    template <MessageRecord Record>
    Record as() const {
        Record record;
        std::memcpy(&record, m_bytes, sizeof record);
        return record;
    }

    // The first count entries of a record's list: never more than the list holds, none for a negative count.
    template <class T, size_t N, class Count>
    static std::span<const T> entries(const T (&list)[N], Count count) {
        return {list, count < Count(0) ? 0 : std::min(size_t(count), N)};
    }

private:
    alignas(8) uint8_t m_bytes[MaxMessage] = {};
    size_t m_length;
};

// A text inside a record: up to its zero, or to the end of its field.
template <size_t N>
std::string text(const char (&field)[N]) {
    return {field, strnlen(field, N)};
}

// Fills a text field of a request; what doesn't fit before the closing zero is cut off.
template <size_t N>
void setText(char (&field)[N], std::string_view value) {
    value = engine::cutText(value, N - 1);
    std::memset(field, 0, N);
    std::memcpy(field, value.data(), value.size());
}

// The number of the next request; see NetMessage::GetSeqId.
uint32_t nextSequence();
// Enciphers and queues the message whose head this is. False without a connection or for an impossible
// length.
bool sendMessage(const MsgHead& head, size_t size);

// An empty request: zero-filled, with head and sequence number.
template <MessageRecord Record>
Record request(uint16_t id) {
    Record record;
    std::memset(static_cast<void*>(&record), 0, sizeof record);
    record.head = {sizeof(Record), id};
    if constexpr (requires { record.sequence; }) record.sequence = nextSequence();
    return record;
}

// Many requests say no more than their number, and many more add one value.
struct MSG_REQUEST_PLAIN {
    MsgHead head;
    uint32_t sequence;
};
struct MSG_REQUEST_VALUE {
    MsgHead head;
    uint32_t sequence;
    int32_t value;
};
static_assert(sizeof(MSG_REQUEST_PLAIN) == 8 && sizeof(MSG_REQUEST_VALUE) == 12);

inline MSG_REQUEST_PLAIN request(uint16_t id) { return request<MSG_REQUEST_PLAIN>(id); }
// Exactly 32 bits: a value of another width is a record of its own.
MSG_REQUEST_VALUE request(uint16_t id, std::same_as<int32_t> auto value) {
    auto m = request<MSG_REQUEST_VALUE>(id);
    m.value = value;
    return m;
}

// A request with a list of changing length may shorten head.length first.
template <MessageRecord Record>
bool send(const Record& record) {
    return sendMessage(record.head, sizeof record);
}
