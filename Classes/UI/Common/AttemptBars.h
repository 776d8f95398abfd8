// Shows how often a mode can still be entered: a row of swords over bars, of which the next one fills up, and
// a plus button to use a ticket for one more.
//
//     <Canvas Name="CountCanvs" … W="540" H="60" Style="base/attempts.xml"/>
//     m_attempts.attach(this, "CountCanvs", Ticket);
//     m_attempts.show({.left = attempts, .most = 3, .refill = 3600, .seconds = untilTheNext});
//     CItemMgr::onCountChanged([](ItemInfo) { … m_attempts.refresh(); });
#pragma once

#include <cstdint>
#include <string>

class D_Canvas;
class FormBase;

class AttemptBars {
public:
    static constexpr int Most = 6;  // the number of swords that fit into the row

    // `ticket`: the item that gives another attempt.
    void attach(FormBase* frame, const std::string& canvas, uint16_t ticket);

    struct Attempts {
        int left = 0, most = 0;
        int refill = 0;     // seconds that each new attempt takes; 0: there is no countdown
        float seconds = 0;  // seconds until the next attempt is added
    };
    void show(const Attempts& attempts);
    void refresh() const;  // the number of tickets may have changed
    // Whether no attempt is left, but the player can use a ticket.
    bool needsTicket() const;
    bool canEnter() const;  // whether an attempt or a ticket is left

private:
    bool mayAdd() const;  // whether the player can use a ticket now

    D_Canvas* m_canvas = nullptr;
    uint16_t m_ticket = 0;
    Attempts m_attempts;
};
