// Which dungeons have been passed.
#include "server/Feature.h"

namespace sample {

void InstallDungeons() {
    atLogin([](Account& me) {
        struct MSG_RESP_PASSEDDUNGEONS {  // 1803
            MsgHead head;
            int32_t count;
            int64_t spare;
            struct {
                uint16_t id;
                uint8_t stars, spare;
            } dungeons[8];
        };
        // The first valley, without a scratch.
        MSG_RESP_PASSEDDUNGEONS m{{sizeof m, 1803}, 8, 0, {}};
        for (uint16_t i = 0; i < 8; ++i) m.dungeons[i] = {uint16_t(i ? 101 + i : 1), 3, 0};
        me.send(m);
    });
}

}  // namespace sample
