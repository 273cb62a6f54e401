/*
 * Receives the four results a campaign service can report about this installation: conversion data
 * or its failure, and an opened link or its failure. Successful texts are parsed and kept for
 * readers, failures are only logged, and a non-empty link goes on to the deep linking service.
 */
#include "analytics/Attribution.h"

#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "menu/DeepLinkingServiceApi.h"

namespace Game {

static const ComponentClass<AppsFlyerConversionDataHandler> conversionDataClass("Game.AppsFlyerConversionDataHandler");

void followAttributedLink(const std::string& link) {
    if (auto* links = serviceIfAny<DeepLinkingServiceApi>()) links->setDeepLinkDescriptionFromString(link);
}

void AppsFlyerConversionDataHandler::onConversionDataSuccess(const std::string& conversionData) {
    // The raw text is logged before parsing, so a text on which readJson throws can still be read
    // in the log.
    LOG_INFO("AppsFlyerAnalyticsProvider.onConversionDataSuccess " + conversionData);
    conversionDataDictionary = readJson(conversionData);
}
void AppsFlyerConversionDataHandler::onConversionDataFail(const std::string& error) {
    LOG_ERROR("AppsFlyerAnalyticsProvider.onConversionDataFail " + error);
}
void AppsFlyerConversionDataHandler::onAppOpenAttribution(const std::string& attributionData) {
    LOG_INFO("AppsFlyerAnalyticsProvider.onAppOpenAttribution " + attributionData);
    attributionDataDictionary = readJson(attributionData);
    if (const std::string link = (*attributionDataDictionary)["link"].asText(); !link.empty())
        followAttributedLink(link);
}
void AppsFlyerConversionDataHandler::onAppOpenAttributionFailure(const std::string& error) {
    LOG_ERROR("AppsFlyerAnalyticsProvider.onAppOpenAttributionFailure " + error);
}

}
