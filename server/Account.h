// One player as the servers know him. What a feature knows of him is a struct of its own, which begins as the
// player is written in World.cpp, and is remembered from then on.
#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeinfo>

#include "Classes/Net/Message.h"
#include "server/Memory.h"
#include "server/World.h"

namespace sample {

// A record ends with what is filled of its last list.
template <MessageRecord Record, class T, size_t N>
void shorten(Record& record, const T (&list)[N], std::integral auto count) {
    record.head.length =
        uint16_t(reinterpret_cast<const char*>(list + count) - reinterpret_cast<const char*>(&record));
}

class Account {
public:
    Account(World& world, const PlayerStart& begins) : world(world), userId(begins.userId), begins(begins) {}

    World& world;  // where the others are
    const int64_t userId;
    const PlayerStart& begins;  // how the player starts, or starts anew

    // A feature's struct. It is made when it is first asked for: from this account if it takes one, to give
    // the written players something to start with, else empty.
    template <class T>
    T& get() {
        std::unique_ptr<Kept>& kept = m_kept[typeid(T).name()];
        if (!kept) kept = std::make_unique<KeptAs<T>>(*this, remembered(typeid(T).name()));
        // Two features may each have a struct of this name in a nameless namespace.
        if (auto* mine = dynamic_cast<KeptAs<T>*>(kept.get())) return mine->value;
        throw std::logic_error(std::string("another feature's struct is named alike: ") + typeid(T).name());
    }

    // To the player's game, if it is connected. A record may say in its head that it is shorter.
    template <MessageRecord Record>
    void send(const Record& record) {
        const size_t length = std::min<size_t>(record.head.length, sizeof record);
        send(std::string(reinterpret_cast<const char*>(&record), length));
    }
    // Of its last list only what is filled.
    template <MessageRecord Record, class T, size_t N>
    void send(Record& record, const T (&list)[N], std::integral auto count) {
        shorten(record, list, count);
        send(record);
    }
    void send(std::string message) {
        if (online || returns) outbox.push_back(std::move(message));
    }

    // --- For the server
    bool online = false;
    uint32_t language = 2;  // of the game's list; he says it when he comes
    bool returns = false;   // the link is lost, and he may take it up again: what is said waits for him
    std::vector<std::string> outbox;
    // Each struct as bytes, by its name.
    std::map<std::string, std::string> memory() const;
    void remember(std::map<std::string, std::string> memory) { m_remembered = std::move(memory); }

private:
    struct Kept {
        virtual ~Kept() = default;
        virtual std::string bytes() = 0;
    };
    template <class T>
    struct KeptAs : Kept {
        KeptAs(Account& owner, const std::string& remembered) : value(begin(owner)) {
            if (remembered.empty()) return;
            Memory memory(remembered);
            T before = value;
            memory.keep(before);
            if (memory.isWhole()) value = std::move(before);
            if (!memory.isWhole() || memory.isLonger()) logForgotten(owner, typeid(T), memory.isWhole());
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
    static void logForgotten(const Account& owner, const std::type_info& kept, bool inPart);
    // A struct may have left its nameless namespace since.
    const std::string& remembered(std::string name) {
        if (!m_remembered.contains(name)) name.insert(std::string_view("N6sample").size(), "12_GLOBAL__N_1");
        return m_remembered[name];
    }

    std::map<std::string, std::unique_ptr<Kept>> m_kept;
    std::map<std::string, std::string> m_remembered;
};

struct Profile {
    explicit Profile(Account& owner) : name(owner.begins.name), level(owner.begins.level) {}
    std::string name;
    std::string device = {};  // on which the player has begun
    uint8_t level;
    double promised =
        0;  // when that device was given the town, until its player has come home for the first time
    int32_t more = 0;  // battle power than others of this level
    uint32_t battlePower() const { return uint32_t(level * 1'025 + more); }
    auto fields() { return std::tie(name, device, level, promised); }
};

// What only his own device is told, and the login server asks for. It ends with the player's number.
const std::string& accessKeyOf(Account& owner);
// For another owner: neither that key nor an account of another service opens the town any more.
void changeLocks(Account& owner);
// So many letters that nobody guesses.
std::string secret(size_t length);

// Whose town is linked to this account of another service; 0: nobody's.
int64_t linkedTo(World& world, const std::string& outside);

}  // namespace sample
