// The mail box's page of parcels that the player can collect.
#pragma once

#include <cstdint>

#include "Classes/UI/Common/RewardFlights.h"

class D_Canvas;
class D_ListBox;
class EmailFrame;
struct MSG_RESP_GOODSEMAILINFO_TEMP;

class ParcelPage {
public:
    void attach(EmailFrame* frame);
    void setText();
    // Requests the parcels if there are any, once per login. Returns false if it has already been called
    // since the login.
    bool load();
    void reset();  // called before a new login

    void rebuild();                    // lists all parcels anew
    void fly(int32_t parcel);          // lets the parcel's contents fly to the bag
    void land() { m_flights.stop(); }  // ends all flights at once
    void remove(int32_t parcel);       // removes the parcel's row
    void showCount();                  // shows the number of all parcels on the server

private:
    int rowOf(int32_t parcel) const;  // -1: the list has no such parcel
    void add(const MSG_RESP_GOODSEMAILINFO_TEMP& mail);

    EmailFrame* m_frame = nullptr;
    D_Canvas *m_tab = nullptr, *m_page = nullptr;
    D_ListBox* m_list = nullptr;
    bool m_loaded = false;  // whether `load` was called since the login
    RewardFlights m_flights;
};
