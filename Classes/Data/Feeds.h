// Records that web services send while the game runs: products for real money, and activities.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct T_CashShopInfo {
    int32_t pc_id = 0;
    std::string pc_name;
    uint32_t pc_point = 0;      // credits
    int32_t pc_free_point = 0;  // credits added for free
    uint8_t pc_flag = 0;
    float Price = 0;  // dollars
    std::map<std::string, float> PriceByCurrency;
};

struct T_ActivityInfo {
    int32_t Index = 0;                    // index in the web service's list
    uint32_t starttime = 0, endtime = 0;  // seconds since 1970
    uint8_t TaskID = 0, ImageIcon = 0, SmallIcon = 0;
    std::string Name, Comment, Time, RewardComment, Url;
};

struct T_ActivityIcon {
    int32_t values[3] = {};
};

struct T_ActivityContent {
    int32_t Type = 1;
    std::string DetailContent;          // for every type but 2
    std::vector<T_ActivityIcon> Icons;  // for type 2
};

struct T_ActivityButton {
    int32_t ButtonType = 0, ButtonNameId = 0;
    std::string ButtonName, ButtonUrl;
};

struct T_ActivityInfoEx {
    int32_t Index = 0;
    uint32_t StartTime = 0, EndTime = 0;
    uint8_t ImageIcon = 0, SmallIcon = 0;
    std::string Name, StartTimeText, EndTimeText;
    std::vector<T_ActivityContent> Details;
    std::vector<T_ActivityButton> Buttons;
};
