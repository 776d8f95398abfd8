// Requests that save the player's progress in the guides.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_REQUEST_UPDATEGUIDE {
    Head<MSG_REQUEST_UPDATEGUIDE, 1021> head;
    uint32_t sequence;
    int64_t spare;
    int64_t finished;  // a bit for each guide (`guideBit`)
};
static_assert(sizeof(MSG_REQUEST_UPDATEGUIDE) == 24);

// Saves which guides are finished. Sends nothing while the mask is negative, which means unknown.
void RequesUpdateGuide(int64_t finished);
// Saves how far a guide has come. Sends nothing for a negative step. Nothing calls it.
void RequesUpdateGuideSub(int32_t step);
