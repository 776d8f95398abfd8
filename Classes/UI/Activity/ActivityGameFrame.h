// The base of event games with a screen of their own. A game is known by its mark on the page of events,
// costs coins or sparks, and ends after some time; its back button opens that page. The layouts inherit
// base/activity.xml.
#pragma once

#include <initializer_list>
#include <span>
#include <string>

#include "Classes/Logic/Activity/Activities.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Common/RewardFlights.h"

// The time that is left, such as "2h05m10s"; from one day on without the seconds.
std::string activityTime(double seconds);
// Shows a price in event coins. Returns whether the player has enough.
bool showCoinPrice(D_Canvas* canvas, int price);
// Offers to use tickets, which give event coins. Without a ticket, it shows a message.
void useFairTicket();
// Rocks a picture to and fro, again and again. `pause` and `rest`: seconds before and after each time.
void rock(engine::Node* picture, float pause, float rest);

class ActivityGameFrame : public FormBase {
public:
    // Opens the game with this mark, unless `mayOpen` returns false.
    void Show(int mark);
    void Show() override { Show(m_mark); }
    void ShowFor(const ScreenTarget& target) override;
    // Opens the game again, with its current data.
    void ShowFrame() override;
    void Close(bool animated = false) override;
    // `Reflash` is called when a list or the coins have changed, `recordCame` when the game's record has
    // arrived.
    void Reflash();
    virtual void recordCame() { Reflash(); }
    void Update();                       // updates the text with the time that is left
    int mark() const { return m_mark; }  // of the game that was shown last; -1: none

protected:
    ActivityGameFrame(std::string layout, uint32_t title) : FormBase(std::move(layout)), m_title(title) {}

    void _initUI() override;
    void _initData() override;
    void _setText() override;

    virtual bool mayOpen() const { return true; }
    bool isOver() const { return activities->GetAcTime(m_mark) <= 0; }
    // `begin` prepares the game each time it opens; `refresh` shows what depends on coins and records.
    virtual void begin() = 0;
    virtual void refresh() = 0;
    virtual void tick() {}  // updates the times on the screen; called by `Update` and after `refresh`
    virtual bool isRunning() const = 0;  // whether the time that is left is shown

    // A result with which the server refuses a request, and the text that is shown for it. With
    // `Texts::LettersFull` the mail opens, too; with `GameIsOver` the screen closes.
    static constexpr uint32_t GameIsOver = 0;
    struct Refusal {
        uint8_t result;
        uint32_t text;
    };
    // Handles the result of an answer: shows refusals, and closes the screen if the game is over. True if the
    // request has succeeded and belongs to this game.
    template <class Answer>
    bool answered(const Answer& m, std::initializer_list<Refusal> refusals = {}) {
        return answered(m.mark, m.result, m.seen, refusals);
    }

    // Returns whether the player has enough coins. If not, it shows a message.
    bool canPay(int price) const;
    // Shows rewards in the cells `path` + "1", `path` + "2", … `room` is the number of cells; those without a
    // reward are hidden.
    void showCells(const std::string& path, std::span<const AC_Reward_Info> rewards, size_t room);

    // The effects and flights stop when the game opens and when it closes.
    Effects m_shine;
    RewardFlights m_flights;

private:
    // `seen` 0: the game gets a red dot on the page of events.
    bool answered(uint8_t mark, uint8_t result, uint8_t seen, std::initializer_list<Refusal> refusals);

    uint32_t m_title;  // id of a text
    int m_mark = -1;
};

// A game screen that can read and change its game's record.
template <class Info>
class ActivityGame : public ActivityGameFrame {
protected:
    using ActivityGameFrame::ActivityGameFrame;
    // The game's record; an empty one if none has arrived.
    Info info() const { return activities->get<Info>(mark()).value_or(Info{}); }
    template <class Change>
    void change(Change change) {
        activities->change<Info>(mark(), change);
    }
    bool isRunning() const override {
        const auto info = activities->get<Info>(mark());
        return info && info->status == ActivityDone;
    }
};
