// One feature's share of the signed-in account. It empties itself before each login, so that nothing of one
// account shows up in the next:
//
//     extern PerAccount<Soup> playerSoup;                  // Soup.h
//     PerAccount<Soup> playerSoup;                         // Soup.cpp
//     PerAccount<Mail> playerMail{PlayerHub::Clear::Mail}; // for whom it matters who is emptied before him
//
// A type with clear(bool newUser) empties itself, and may keep what only another user's login ends.
#pragma once

#include <functional>

struct MSG_RESP_ROLEINFO;  // the snapshot, of which some features fill themselves

// Declared ahead, so that a new row reaches only the file that names it, which includes PlayerHub.h.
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
