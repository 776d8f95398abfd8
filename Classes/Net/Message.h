// The shapes of everything that goes over the wire: packed little-endian records of at most 1,024 bytes.
//
// A record is a plain struct that begins with its number. Its fields stand at their natural places; wrap one whose
// fields don't in `#pragma pack(push, 1)`. Say its size with a static_assert.
//
//     struct MSG_REQUEST_PING {
//         Head<MSG_REQUEST_PING, 1344> head;
//         uint32_t sequence;
//         int32_t building;
//     };
//     auto m = request<MSG_REQUEST_PING>();
//     m.building = 3;
//     send(m);
#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/Utf8.h"

struct MsgHead {
    uint16_t length;  // of the whole message
    uint16_t id;
};

// The head of a record that knows its number and its length. One with several numbers is told which, and takes no
// other: `Head<MSG_RESP_UPGRADESOLDIER, 1412, 1413> head;`, and `MSG_RESP_UPGRADESOLDIER{1413, …}`. A list of changing
// length shortens head.length.
template <class Record, uint16_t... Numbers>
struct Head : MsgHead {
    static constexpr bool isSure = sizeof...(Numbers) == 1;
    constexpr Head() : MsgHead{uint16_t(sizeof(Record)), uint16_t(isSure ? (0 + ... + Numbers) : 0)} {}
    consteval Head(int number) requires(!isSure) : MsgHead{uint16_t(sizeof(Record)), uint16_t(number)} {
        if (((number != Numbers) && ...)) throw "no number of this record";
    }
};

template <class Record>
concept KnowsNumbers = requires(const Record& record) {
    record.head.isSure;
};
template <class Record>
concept KnowsNumber = KnowsNumbers<Record> && decltype(Record::head)::isSure;

// What a function with a record asks for: nothing if the record knows it, else one of its numbers. Any number for a
// record with a plain MsgHead.
template <class Record>
struct Number {
    constexpr Number(uint16_t id) : id(id) {}
    constexpr operator uint16_t() const { return id; }
    uint16_t id;
};
template <KnowsNumbers Record>
struct Number<Record> {
    constexpr Number() requires KnowsNumber<Record> : id(decltype(Record::head)().id) {}
    consteval Number(int number) requires(!KnowsNumber<Record>) : id(decltype(Record::head)(number).id) {}
    constexpr operator uint16_t() const { return id; }
    uint16_t id;
};
template <KnowsNumber Record>
inline constexpr uint16_t numberOf = Number<Record>();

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
// How one is answered that changes something (Changes.h).
struct Change {
    uint16_t answer = 0;  // or by the number after its own
    bool alone = false;   // no second one goes out, whatever it says
};
// Enciphers and queues the message whose head this is. False without a connection, for an impossible length, or for a
// change that waits for its answer already.
bool sendMessage(const MsgHead& head, size_t size, std::optional<Change> change = {});

// A record full of zeros, but for its head.
template <MessageRecord Record>
Record blank(Number<Record> id = {}) {
    Record record;
    std::memset(static_cast<void*>(&record), 0, sizeof record);
    static_cast<MsgHead&>(record.head) = {sizeof(Record), id};
    return record;
}

// An empty request: that, with its sequence number.
template <MessageRecord Record>
Record request(Number<Record> id = {}) {
    auto record = blank<Record>(id);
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
// Whatever is bought, taken, founded, joined, raised, given or voted for: not again until it is answered.
template <MessageRecord Record>
bool sendOnce(const Record& record, Change change = {}) {
    return sendMessage(record.head, sizeof record, change);
}
