// Requests about the tasks on the Notice Board.
#pragma once

#include <cstdint>
#include <vector>

struct DonateSoldier {
    uint16_t zero = 0, soldier = 0, count = 0;
};
static_assert(sizeof(DonateSoldier) == 6);

void RequestGainbattletaskaward(uint16_t task);
void RequestSpeedbattletask(uint16_t task);  // done at once
void RequestRefreshbattletask();             // new ones
void RequestDonateresourcetask(uint16_t task);
// As many messages as it takes: one holds five kinds.
void RequestDonatesoldiertask(uint16_t task, const std::vector<DonateSoldier>& soldiers);
void RequestBattletaskguide();  // the very first board
// The board as it is; the version is that of the tables.
void RequestGoSendGetTask(int16_t version);
