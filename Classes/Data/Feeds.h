// Records that web services send while the game runs: products for real money, and activities.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// A product of the shop for real money.
struct T_CashShopInfo {
    int32_t pc_id = 0;
    std::string pc_name;
    uint32_t pc_point = 0;                         // credits
    int32_t pc_free_point = 0;                     // credits added for free
    uint8_t pc_flag = 0;                           // 3: marked as popular
    float Price = 0;                               // US dollars
    std::map<std::string, float> PriceByCurrency;  // by code, such as "EUR"
};

// A short announcement. `T_ActivityInfoEx` is one with pictures and several buttons.
struct T_ActivityInfo {
    int32_t Index = 0;                    // place in the web service's list, from 0
    uint32_t starttime = 0, endtime = 0;  // seconds since 1970; 0: not limited
    uint8_t TaskID = 0;                   // what its button opens: 1 the shop, 2 the page `Url`; 0: no button
    uint8_t ImageIcon = 0, SmallIcon = 0;            // numbers of pictures (type_%d.png, tag_%d.png); 0: none
    std::string Name, Comment, Time, RewardComment;  // texts as shown
    std::string Url;
};

struct T_ActivityIcon {
    int32_t kind = 0;            // 7: an item; otherwise the number of a picture
    int32_t id = 0, amount = 0;  // `id`: of an item
};

struct T_ActivityContent {
    int32_t Type = 1;                   // 1 text, 2 pictures
    std::string DetailContent;          // for every type but 2
    std::vector<T_ActivityIcon> Icons;  // for type 2
};

struct T_ActivityButton {
    int32_t ButtonType = 0;    // what the button opens; NewActivityFrame.cpp lists the numbers
    int32_t ButtonNameId = 0;  // the text on the button; 0: `ButtonName` is used
    std::string ButtonName;
    std::string ButtonUrl;  // for buttons that open a page
};

struct T_ActivityInfoEx {
    int32_t Index = 0;                             // place in the web service's list, from 0
    uint32_t StartTime = 0, EndTime = 0;           // seconds since 1970; 0: not limited
    uint8_t ImageIcon = 0, SmallIcon = 0;          // numbers of pictures, as above
    std::string Name, StartTimeText, EndTimeText;  // texts as shown
    std::vector<T_ActivityContent> Details;
    std::vector<T_ActivityButton> Buttons;
};
