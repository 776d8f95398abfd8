// Requests about mail.
#pragma once

#include <cstdint>
#include <string>

void RequestEmailInfo(uint32_t page);         // requests a page of reports, from 0
void RequestReadEmail(int32_t report);        // requests the losses of both sides
void RequestDeleteEmailInfo(int32_t notice);  // deletes an announcement
void RequestGoodsEmailInfo();                 // requests the list of parcels
void RequestEmailGoods(int32_t parcel);       // takes the contents of this parcel
void RequestAuto_EmailGoods();                // takes the contents of all parcels
// The game doesn't use these two requests.
void RequestSendEmail(uint64_t userId, const std::string& name, const std::string& text);
void RequestReplayInfo(int32_t first, int32_t second, int32_t third);
