// The base of all messages between the game and its servers: little-endian records of at most 1,024 bytes.
//
// A record is a plain struct that begins with a `Head`, which contains its length and number. Its fields have
// their natural alignment; wrap a record whose fields haven't in `#pragma pack(push, 1)`. Check its size with
// a static_assert.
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
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/Utf8.h"

// Conventions in all records: the game doesn't use `spare`, `unused` and `reserved` bytes; numbers in their
// names are offsets, or only tell them apart. Most requests that change something are answered by the message
// with the next number; for the others `Change::answer` names the answer. In most answers `result` 0 is
// success; other values are explained at the record or where the answer is handled. Of a list, only the first
// `count` entries are valid. Times are seconds that are left, unless the comment says more.
//
// Heroes: `kind` is their row in the hero table, `id` their number among their owner's heroes, `posys` their
// inscriptions or rune, `posyLevel` their level of versecraft, `hallow` a `HallowEquipment::Id`,
// `protectorLevel` the level of their race's guardian, `skin` the bonuses from skins, in the order of
// `T_HeroSkinAttribute`.
struct MsgHead {
    uint16_t length;  // of the whole message
    uint16_t id;
};

// Sets the length and number of its record. A record with several numbers needs one of them when it is made,
// and any other doesn't compile: `Head<MSG_RESP_UPGRADESOLDIER, 1412, 1413> head;`, and
// `MSG_RESP_UPGRADESOLDIER{1413, …}`. For a list that isn't full, reduce `head.length`.
template <class Record, uint16_t... Numbers>
struct Head : MsgHead {
    static constexpr bool hasOneNumber = sizeof...(Numbers) == 1;
    constexpr Head() : MsgHead{uint16_t(sizeof(Record)), uint16_t(hasOneNumber ? (0 + ... + Numbers) : 0)} {}
    consteval Head(int number) requires(!hasOneNumber) : MsgHead{uint16_t(sizeof(Record)), uint16_t(number)} {
        if (((number != Numbers) && ...)) throw "no number of this record";
    }
};

// A record whose head is a `Head`, which lists the record's message numbers. A plain MsgHead doesn't.
template <class Record>
concept KnowsNumbers = requires(const Record& record) {
    record.head.hasOneNumber;
};
// A record with only one message number.
template <class Record>
concept KnowsNumber = KnowsNumbers<Record> && decltype(Record::head)::hasOneNumber;

// The parameter by which functions take a record's number: it can be left out if the record has only one, and
// has to be one of the record's numbers if it has several. A record with a plain MsgHead takes any number.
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

// A message as it arrived, padded with zeros: every record can be read from it, however short it is.
class Message {
public:
    // Bytes after the first 1,024 are cut off; CNetClient rejects longer messages.
    explicit Message(std::span<const uint8_t> frame);
    template <MessageRecord Record>
    explicit Message(const Record& record)
        : Message({reinterpret_cast<const uint8_t*>(&record), sizeof record}) {}

    uint16_t id() const { return as<MsgHead>().id; }
    // The length without the padding. Check it only to ignore a message that is too short to contain the id
    // of its subject.
    size_t length() const { return m_length; }
    const uint8_t* bytes() const { return m_bytes; }

    template <MessageRecord Record>
    Record as() const {
        Record record;
        std::memcpy(&record, m_bytes, sizeof record);
        return record;
    }

    // Returns the first `count` entries of a record's list: at most the whole list, and none if `count` is
    // negative.
    template <class T, size_t N, class Count>
    static std::span<const T> entries(const T (&list)[N], Count count) {
        return {list, count < Count(0) ? 0 : std::min(size_t(count), N)};
    }

private:
    alignas(8) uint8_t m_bytes[MaxMessage] = {};
    size_t m_length;
};

// Returns the text in a field of a record: up to the first zero, or the whole field.
template <size_t N>
std::string text(const char (&field)[N]) {
    return {field, strnlen(field, N)};
}

// Fills a text field of a record; what doesn't fit before the closing zero is cut off.
template <size_t N>
void setText(char (&field)[N], std::string_view value) {
    value = engine::cutText(value, N - 1);
    std::memset(field, 0, N);
    std::memcpy(field, value.data(), value.size());
}

// Returns the sequence number for the next request.
uint32_t nextSequence();
// How a request that changes something waits for its answer (Changes.h).
struct Change {
    uint16_t answer = 0;  // a second possible answer; the first is the request's number + 1
    bool alone = false;   // blocks all requests with its number, not only equal ones
};
// Sends the message that begins with `head`, as NetMessage::SendNetMessage explains it.
bool sendMessage(const MsgHead& head, size_t size, std::optional<Change> change = {});

// Returns a record whose head is set and whose other bytes are 0.
template <MessageRecord Record>
Record blank(Number<Record> id = {}) {
    Record record;
    std::memset(static_cast<void*>(&record), 0, sizeof record);
    static_cast<MsgHead&>(record.head) = {sizeof(Record), id};
    return record;
}

// Returns a request whose head and sequence number are set, and whose other bytes are 0.
template <MessageRecord Record>
Record request(Number<Record> id = {}) {
    auto record = blank<Record>(id);
    if constexpr (requires { record.sequence; }) record.sequence = nextSequence();
    return record;
}

// Many requests contain only their number, and many others one value.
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
// Takes only values of type `int32_t`. A request with a value of another size needs its own record.
MSG_REQUEST_VALUE request(uint16_t id, std::same_as<int32_t> auto value) {
    auto m = request<MSG_REQUEST_VALUE>(id);
    m.value = value;
    return m;
}

// Sends a record, after the connection is resumed if it is lost. If the record's list isn't full, reduce
// `head.length` before.
template <MessageRecord Record>
bool send(const Record& record) {
    return sendMessage(record.head, sizeof record);
}
// For requests that buy, take, found, join, upgrade, give or vote: an equal one isn't sent while the first
// waits for its answer (Changes.h). While the connection is lost in the main city, it isn't sent either: the
// player would tap again and pay twice. For a change that the game shows at once, use `sendAnyway`.
template <MessageRecord Record>
bool sendOnce(const Record& record, Change change = {}) {
    return sendMessage(record.head, sizeof record, change);
}
