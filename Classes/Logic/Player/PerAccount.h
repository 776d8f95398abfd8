// One feature's share of the signed-in account. It is declared in the feature's own header, and defined with the
// row of the player's life that empties it, so that nothing of one account shows up in the next:
//
//     extern PerAccount<Mail> playerMail;                            // Mail.h
//     PerAccount<Mail> playerMail{PlayerHub::Clear::Mail};           // Mail.cpp
//
// A type with clear(bool newUser) empties itself, and may keep what only another user's login ends.
#pragma once

#include <functional>

struct MSG_RESP_ROLEINFO;  // the snapshot, of which some features fill themselves

// Declared ahead, so that a new row reaches only the file that names it, which includes PlayerHub.h.
namespace PlayerHub {
enum class Clear : int;
void on(Clear step, std::function<void()> clear);
bool isNewUser();
}  // namespace PlayerHub

template <class T>
class PerAccount {
public:
    explicit PerAccount(PlayerHub::Clear row) {
        PlayerHub::on(row, [this] {
            if constexpr (requires { m_value.clear(true); })
                m_value.clear(PlayerHub::isNewUser());
            else
                m_value = T();
        });
    }
    PerAccount(const PerAccount&) = delete;
    PerAccount& operator=(const PerAccount&) = delete;

    T* operator->() { return &m_value; }
    T& operator*() { return m_value; }

private:
    T m_value{};
};
