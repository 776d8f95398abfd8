// How often a mode can still be entered: a row of crossed swords, the next pair of which fills up, and a plus
// for the ticket that brings one more.
//
//     <Canvas Name="CountCanvs" … W="440" H="60" Style="base/attempts.xml"/>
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
    static constexpr int Most = 6;  // that the row has room for

    void attach(FormBase* frame, const std::string& canvas, uint16_t ticket);

    struct Attempts {
        int left = 0, most = 0;
        int refill = 0;     // seconds for one; 0: none come back by themselves
        float seconds = 0;  // until the next
    };
    void show(const Attempts& attempts);
    void refresh() const;  // the number of tickets may have changed
    // Nothing is left, but a ticket helps.
    bool needsTicket() const;
    bool canEnter() const;

private:
    bool mayAdd() const;

    D_Canvas* m_canvas = nullptr;
    uint16_t m_ticket = 0;
    Attempts m_attempts;
};
