/**
 * Gives the sample parameters of the page that shows a camera.
 */
export const cameras: Record<string, object> = {
  MonitoringDetailPage: { data: { name: '南门入口', accessPlatform: 1, monitorPoint: 'gate-south', transmode: '1' } },
};
