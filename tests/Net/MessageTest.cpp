// How records are read from messages, also from messages that are too short.
#include "Classes/Net/Message.h"

#include "Classes/Net/Messages.h"

namespace {

struct Award {
    uint16_t item;
    uint16_t count;
};

struct MSG_RESP_AWARDS {
    Head<MSG_RESP_AWARDS, 1347> head;
    int32_t building;
    char name[8];
    Award awards[3];
    int8_t count;
};
static_assert(sizeof(MSG_RESP_AWARDS) == 32);

MSG_RESP_AWARDS awards() {
    return {.head = {},
            .building = 7,
            .name = {'f', 'u', 'l', 'l', 'n', 'a', 'm', 'e'},
            .awards = {{.item = 1, .count = 2}, {.item = 3, .count = 4}, {.item = 5, .count = 6}},
            .count = 2};
}

TEST(Message, fields_beyond_the_end_of_a_message_are_zero) {
    auto sent = awards();
    constexpr size_t length = offsetof(MSG_RESP_AWARDS, name) + 2;
    Message cut({reinterpret_cast<const uint8_t*>(&sent), length});
    EXPECT_EQ(cut.length(), length);
    EXPECT_EQ(cut.id(), numberOf<MSG_RESP_AWARDS>);
    auto m = cut.as<MSG_RESP_AWARDS>();
    EXPECT_EQ(m.building, 7);
    EXPECT_EQ(text(m.name), "fu");
    EXPECT_EQ(m.awards[0].item, 0);

    EXPECT_EQ(text(Message(sent).as<MSG_RESP_AWARDS>().name), "fullname");  // no closing zero in the field
}

TEST(Message, a_list_never_reads_beyond_its_record) {
    auto m = awards();
    for (auto [count, expected] : {std::pair{0, 0}, {2, 2}, {3, 3}, {100, 3}, {-1, 0}}) {
        m.count = int8_t(count);
        EXPECT_EQ(Message::entries(m.awards, m.count).size(), size_t(expected)) << count;
    }
}

TEST(Message, long_texts_are_cut_to_leave_room_for_their_closing_zero) {
    auto m = awards();
    setText(m.name, "much too long");
    EXPECT_EQ(text(m.name), "much to");
    setText(m.name, "ab");
    EXPECT_EQ(std::string(m.name, 8), std::string("ab\0\0\0\0\0\0", 8));
    // A text is never cut inside a letter.
    for (auto [whole, cut] :
         {std::pair{"abcdefö", "abcdef"}, {"abcdeö", "abcdeö"}, {"城城城", "城城"}, {"🐟🐟", "🐟"}}) {
        setText(m.name, whole);
        EXPECT_EQ(text(m.name), cut);
    }
}

TEST(Messages, reach_the_handler_that_is_installed_for_their_id) {
    int building = 0;
    Messages::on<MSG_RESP_AWARDS>([&](auto& message) { building = message.building; });
    EXPECT_TRUE(Messages::dispatch(Message(awards())));
    EXPECT_EQ(building, 7);
    Messages::on(numberOf<MSG_RESP_AWARDS>, nullptr);
    EXPECT_FALSE(Messages::dispatch(Message(awards())));
}

}  // namespace
