// Three eggs, one of which the player smashes. Sometimes they are special eggs.
#pragma once

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Activity/ActivityGameFrame.h"

class SmashEggFrame : public ActivityGame<MSG_RESP_AC_TAG_SMASHEGG_INFO> {
public:
    SmashEggFrame();
    static SmashEggFrame* Instance() { return single<SmashEggFrame>(); }

    void Server_RespAcSmashEggBegin(const MSG_RESP_AC_SMASHEGG_BEGIN& message);

protected:
    void _initUI() override;
    void _setText() override;
    bool mayOpen() const override { return !isOver(); }
    void begin() override;
    void refresh() override;

private:
    static constexpr int Eggs = 3;  // numbered from 1
    void smash(int egg);            // requests what is in the egg
    void layEggs();                 // shows three whole eggs
    void enableEggs(bool on);
    // Shows how the chosen egg bursts and its prizes fly away, and then new eggs. `kind`: what kind the egg
    // was, such as `Info::Special`.
    void crack(int kind, const std::vector<Goods>& won);

    int m_chosen = 0;  // the egg whose answer is awaited; 0: none
    RequestLock m_lock{[this] { enableEggs(!m_lock.isTaken()); }};
};
