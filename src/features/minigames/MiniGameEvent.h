#pragma once
#include "engine/describe/Fields.h"
#include "models/CourseConfig.h"

namespace Game {

// What the events of both small games have in common.
struct MiniGameEventConfig {
    struct CourseDefn {
        CourseName course;
        int hole = 0;
        int manifestId = 0;                            // of the content that the hole is loaded from; 0: the newest
        std::shared_ptr<CourseConfigItem> configItem;  // linked by the service; none for an unknown course
        static void describe(auto& f) {
            f("course", &CourseDefn::course), f("hole", &CourseDefn::hole);
            f("manifestId", &CourseDefn::manifestId);
        }
    };
    struct MetaData {
        std::string overrideLogoFree, overrideLogoPremium;  // URLs; empty for the built-in logos
        static void describe(auto& f) {
            f("overrideLogoFree", &MetaData::overrideLogoFree);
            f("overrideLogoPremium", &MetaData::overrideLogoPremium);
        }
    };
    std::string id;
    int sequenceNumber = 0;        // each event has its own
    int difficultyLevel = 0;       // decides about the rewards
    std::vector<float> ringRadii;  // feet, the innermost first
    CourseDefn courseDefn;
    MetaData metadata;

    static void describe(auto& f) {
        using C = MiniGameEventConfig;
        f("id", &C::id);
        f("sequenceNumber", &C::sequenceNumber);
        f("difficultyLevel", &C::difficultyLevel);
        f("ringRadii", &C::ringRadii);
        f("courseDefn", &C::courseDefn);
        f("metadata", &C::metadata);
    }
};

template <class Config>
struct MiniGameEvent {
    Config config;
    int numPaidShotsWithPurchase = 0;  // also decides which store item sells them
    int maxTargetRings = 0;

    static void describe(auto& f) {
        f("config", &MiniGameEvent::config);
        f("numPaidShotsWithPurchase", &MiniGameEvent::numPaidShotsWithPurchase);
        f("maxTargetRings", &MiniGameEvent::maxTargetRings);
    }
};

}
