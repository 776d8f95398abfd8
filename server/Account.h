// A player's account on the servers. Each feature stores its data about the player in a struct of its own,
// which `get` returns. Its first values can depend on how the account starts (see People.cpp). Memory.h
// explains how it is saved.
#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeinfo>

#include "Classes/Net/Message.h"
#include "server/Clock.h"
#include "server/Memory.h"
#include "server/World.h"

namespace sample {

// Cuts a record after the first `count` entries of `list`, its last member.
template <MessageRecord Record, class T, size_t N>
void shorten(Record& record, const T (&list)[N], std::integral auto count) {
    record.head.length =
        uint16_t(reinterpret_cast<const char*>(list + count) - reinterpret_cast<const char*>(&record));
}

class Account {
public:
    Account(World& world, const PlayerStart& begins);

    World& world;  // to find other accounts
    const int64_t userId;
    const PlayerStart& begins;  // the account's first level, money and town

    // Returns a feature's data about the player. The first call makes it: from this account if `T` has such a
    // constructor, else with the initial values of `T`. Saved data then replaces these first values.
    template <class T>
    T& get();

    // Sends a record to the player's client if it is connected, or may still resume its connection
    // (`returnsUntil`). Only `head.length` bytes are sent if the record says that it is shorter.
    template <MessageRecord Record>
    void send(const Record& record) {
        const size_t length = std::min<size_t>(record.head.length, sizeof record);
        send(std::string(reinterpret_cast<const char*>(&record), length));
    }
    // Sends a record without the unused entries of `list`, its last member.
    template <MessageRecord Record, class T, size_t N>
    void send(Record& record, const T (&list)[N], std::integral auto count) {
        shorten(record, list, count);
        send(record);
    }
    void send(std::string message) {
        if (isReachable()) outbox.push_back(std::move(message));
    }
    // Whether the player's client is connected, or may still resume its connection.
    bool isReachable() const { return online || now() < returnsUntil; }

    // --- For the server
    bool online = false;
    uint32_t language = 2;    // of Languages.h, sent at login; 2: English
    double returnsUntil = 0;  // the connection is lost, but may resume: until then `outbox` keeps messages
    std::vector<std::string> outbox;
    // Returns all features' data as bytes, by the type name of the struct.
    std::map<std::string, std::string> memory() const;
    // Sets the saved data, in the form that `memory` returns. Called before the first `get`.
    void remember(std::map<std::string, std::string> memory);

private:
    // A feature's struct. Only `get` knows its type.
    struct Kept {
        virtual ~Kept() = default;
        virtual std::string bytes() = 0;
    };
    template <class T>
    struct KeptAs : Kept {
        KeptAs(Account& owner, const std::string& remembered) : value(begin(owner)) {
            if (remembered.empty()) return;
            Memory memory(remembered);
            T saved = value;  // fields that the data doesn't have keep their first values
            memory.keep(saved);
            const bool isWhole = memory.isWhole();
            if (isWhole) value = std::move(saved);
            if (!isWhole || memory.isLonger()) logForgotten(owner, typeid(T), isWhole);
        }
        static T begin(Account& owner) {
            if constexpr (std::is_constructible_v<T, Account&>)
                return T(owner);
            else
                return T();
        }
        std::string bytes() override {
            Memory memory;
            memory.keep(value);
            return memory.bytes;
        }
        T value;
    };
    // Logs that saved data isn't used: a whole struct, or with `inPart` only fields that this version of the
    // servers doesn't have.
    static void logForgotten(const Account& owner, const std::type_info& kept, bool inPart);
    // Returns the saved data of a struct, even if the struct was in an anonymous namespace when the data was
    // saved.
    const std::string& remembered(std::string name);

    std::map<std::string, std::unique_ptr<Kept>> m_kept;  // what `get` has made, by type name
    std::map<std::string, std::string> m_remembered;      // the saved data, by type name
};

template <class T>
T& Account::get() {
    std::unique_ptr<Kept>& kept = m_kept[typeid(T).name()];
    if (!kept) kept = std::make_unique<KeptAs<T>>(*this, remembered(typeid(T).name()));
    // Two features may each have a struct of this name in an anonymous namespace.
    if (auto* mine = dynamic_cast<KeptAs<T>*>(kept.get())) return mine->value;
    throw std::logic_error(std::string("another feature's struct is named alike: ") + typeid(T).name());
}

struct Profile {
    explicit Profile(Account& owner) : name(owner.begins.name), level(owner.begins.level) {}
    std::string name;
    std::string device = {};  // the device that owns this town; empty: none yet
    uint8_t level;
    double promised = 0;  // when the device got the town; 0 once the player has logged in
    static constexpr int32_t PowerALevel = 1'025;
    int32_t extraPower = 0;  // battle power beyond that of the level
    uint32_t battlePower() const { return uint32_t(level * PowerALevel + extraPower); }
    auto fields() { return std::tie(name, device, level, promised); }
};
// Each file that calls `get<T>()` compiles how a `T` is saved, which takes long. With this line it is
// compiled only once, in the struct's own file.
extern template Profile& Account::get();

// Returns the player's access key, which the login server requires. It ends with his user id. Only his own
// device gets it, and devices with the linked account of another service.
const std::string& accessKeyOf(Account& owner);
// Makes the old access key and the linked account of another service useless, since the town gets a new
// owner.
void resetAccess(Account& owner);
// Returns `length` random letters.
std::string secret(size_t length);

// Returns the id of the player whose town is linked to this account of another service; 0: none.
int64_t linkedTo(World& world, const std::string& outside);

}  // namespace sample
