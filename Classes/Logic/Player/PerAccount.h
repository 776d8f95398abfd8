// One feature's share of the signed-in account. It is declared in the feature's own header, and defined with the
// row of the player's life that empties it, so that nothing of one account shows up in the next:
//
//     extern PerAccount<Mail> playerMail;                            // Mail.h
//     PerAccount<Mail> playerMail{PlayerHub::Clear::Mail};           // Mail.cpp
//
// A type with clear(bool newUser) empties itself, and may keep what only another user's login ends.
#pragma once

#include "Classes/Logic/Player/PlayerHub.h"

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
