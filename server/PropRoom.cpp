// The Spell Kitchen.
#include "server/Feature.h"

namespace sample {

void InstallPropRoom() {
    atLogin([](Account& me) {
        struct MSG_RESP_SPELLINFO {  // 1604
            MsgHead head;
            uint32_t spare[3];
            int32_t seconds, refining, heldCount, held[10], levelCount;
            struct {
                uint16_t level, spell;
            } levels[3];
        };
        me.send(MSG_RESP_SPELLINFO{
            {sizeof(MSG_RESP_SPELLINFO), 1604}, {}, 0, -1, 3, {1, 2, 3}, 3, {{0, 1}, {0, 2}, {0, 3}}});
    });
}

}  // namespace sample
