// Requests about mail.
#pragma once

#include <cstdint>
#include <string>

void RequestEmailInfo(uint32_t page);
void RequestDeleteEmailInfo(int32_t mail);
void RequestReadEmail(int32_t mail);
void RequestEmailGoods(int32_t mail);
void RequestGoodsEmailInfo();
void RequestAuto_EmailGoods();
// The game doesn't use these two requests.
void RequestSendEmail(uint64_t userId, const std::string& name, const std::string& text);
void RequestReplayInfo(int32_t first, int32_t second, int32_t third);
