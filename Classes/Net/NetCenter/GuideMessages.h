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

// Both functions send nothing if the value is negative.
void RequesUpdateGuide(int64_t finished);
void RequesUpdateGuideSub(int32_t step);  // for a step within a guide; nothing calls it
