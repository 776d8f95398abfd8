// The mail box's page of race attempts that friends of the partner's network offer, and the time until the
// next day.
#pragma once

#include <cstdint>

class D_Canvas;
class D_ListBox;
class EmailFrame;

class RaceGiftsPage {
public:
    void attach(EmailFrame* frame);
    void setText();
    void open();       // called when the mail box opens; sets the countdown by the server's time
    void rebuild();    // lists all offers anew
    void showCount();  // shows the number of offers, and how many the player has accepted today
    void showFriend(int64_t friendId);  // called when a friend's name or picture has arrived
    void update(float seconds);         // `seconds`: since the last call

private:
    void fill(D_Canvas* item, int64_t friendId);  // shows the friend's name and picture
    void accept(int64_t friendId);

    EmailFrame* m_frame = nullptr;
    D_Canvas *m_tab = nullptr, *m_page = nullptr;
    D_ListBox* m_gifts = nullptr;
    float m_untilNextDay = 0;  // seconds until the next day, by the server's time
};
