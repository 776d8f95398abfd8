// A feature's data of the current account. They are cleared at each login, so that the next account doesn't
// get them:
//
//     extern PerAccount<Soup> playerSoup;                  // Soup.h
//     PerAccount<Soup> playerSoup;                         // Soup.cpp
//     PerAccount<Mail> playerMail{PlayerHub::Clear::Mail}; // if it matters which feature is cleared first
//
// A type with `clear(bool newUser)` clears itself, and can keep data if the same user logs in again.
#pragma once

#include <functional>

struct MSG_RESP_ROLEINFO;  // the player's role snapshot, from which some features read their fields

// Only declared here, so that a new row in PlayerRows.inc recompiles few files.
namespace PlayerHub {
enum class Clear : int;
void on(Clear step, std::function<void()> clear);
void onClear(std::function<void()> clear);
bool isNewUser();
}  // namespace PlayerHub

template <class T>
class PerAccount {
public:
    PerAccount() {
        PlayerHub::onClear([this] { clear(); });
    }
    explicit PerAccount(PlayerHub::Clear row) {
        PlayerHub::on(row, [this] { clear(); });
    }
    PerAccount(const PerAccount&) = delete;
    PerAccount& operator=(const PerAccount&) = delete;

    T* operator->() { return &m_value; }
    T& operator*() { return m_value; }

private:
    void clear() {
        if constexpr (requires { m_value.clear(true); })
            m_value.clear(PlayerHub::isNewUser());
        else
            m_value = T();
    }

    T m_value{};
};
