// What the games of a season share: each belongs to a mark of the events' page, costs coins or sparks, runs for
// a while and leads back to the page. Their layouts begin as base/activity.xml does.
#pragma once

#include <optional>

#include "Classes/Logic/Activity/Activities.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Common/RewardFlights.h"

// "2h5m"; days and minutes while there are days.
std::string activityTime(double seconds);
// A price in the coins of the games; true when there are enough.
bool showCoinPrice(D_Canvas* canvas, int price);
// A ticket brings coins; without one the player hears so.
void useFairTicket();

class ActivityGameFrame : public FormBase {
public:
    // Of the page of events.
    void Show(int mark);
    void Show() override { Show(m_mark); }
    void ShowFor(const ScreenTarget& target) override;
    // Once more, with what is known by now.
    void ShowFrame() override;
    void Close(bool animated = false) override;
    // A list or the coins have changed; its record is new.
    void Reflash();
    virtual void recordCame() { Reflash(); }
    void Update();  // once a second
    int mark() const { return m_mark; }

protected:
    ActivityGameFrame(std::string layout, uint32_t title) : FormBase(std::move(layout)), m_title(title) {}

    void _initUI() override;
    void _initData() override;
    void _setText() override;

    virtual bool mayOpen() const { return true; }
    bool isOver() const { return activities->GetAcTime(m_mark) <= 0; }
    // All of the game, at every opening; and what coins and records change meanwhile.
    virtual void begin() = 0;
    virtual void refresh() = 0;
    virtual void tick() {}               // every second
    virtual bool isRunning() const = 0;  // so that the time is shown

    // An answer with the result of all games: the game may be over, or its mail box full…
    struct Refusal {
        uint8_t result;
        uint32_t text;  // 0: the game has vanished
    };
    // True when the answer is for the game that is shown, and all went well.
    bool answered(uint8_t mark, uint8_t result, uint8_t seen, std::initializer_list<Refusal> refusals);

    // Says so when there aren't enough coins.
    bool canPay(int price) const;
    // "Item_1", "Item_2", …, as many as there are.
    void showCells(const std::string& path, std::span<const AC_Reward_Info> rewards, size_t room);

    Effects m_shine;
    RewardFlights m_flights;

private:
    uint32_t m_title;
    int m_mark = -1;
};

// With the record of the game.
template <class Info>
class ActivityGame : public ActivityGameFrame {
protected:
    using ActivityGameFrame::ActivityGameFrame;
    // An empty one when the record has gone.
    Info info() const { return activities->get<Info>(mark()).value_or(Info{}); }
    template <class Change>
    void change(Change change) {
        activities->change<Info>(mark(), change);
    }
    bool isRunning() const override {
        const auto info = activities->get<Info>(mark());
        return info && !info->status;
    }
};
